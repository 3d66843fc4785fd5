/** The help articles that ship with the client. Their pictures are drawn by `scripts/art/help.ts`. */

export interface HelpQuestion {
  question: string;
  /**
   * An article built from steps has one paragraph more than it has images, because the tip comes
   * last: three steps give four paragraphs and three images.
   */
  paragraphs: string[];
  /**
   * Left out for a text without pictures, such as the fraud guide, so readers of this type must
   * allow for that.
   */
  images?: { src: string; alt: string; caption: string }[];
}

/**
 * The two fields belong together: categories gives the names and their order, and content maps
 * such a name to its questions.
 */
export interface HelpContent {
  categories: string[];
  content: ReadonlyMap<string, HelpQuestion[]>;
}

/**
 * Also a key of the map below. Code that looks up this category should use the constant, so that a
 * new wording changes both places together.
 */
export const COMMUNITY_CATEGORY = '社区相关问题';
export const FRAUD_GUIDE_QUESTION = '防诈骗指南';

/**
 * The picture's path is made from the folder, the step's position and the file word: the first
 * step "entry" in "voice-cannot-hear" gives "/images/help/voice-cannot-hear/step-1-entry.png". The
 * same position numbers the paragraph and the caption. Moving or inserting a step therefore
 * changes the paths of the steps after it, and their pictures have to be renamed to match.
 */
type Step = [file: string, caption: string, text: string];

/** Numbered steps, each with its picture, and a closing tip. */
const article = (question: string, folder: string, steps: Step[], tip: string): HelpQuestion => ({
  question,
  paragraphs: [...steps.map(([, , text], index) => `${index + 1}. ${text}`), tip],
  images: steps.map(([file, caption], index) => ({
    src: `/images/help/${folder}/step-${index + 1}-${file}.png`,
    alt: `示意图：${caption}`,
    caption: `第 ${index + 1} 步：${caption}`,
  })),
});

/**
 * Written out by hand instead of through article, because it has neither pictures nor a closing
 * tip. Its numbers are therefore part of the texts and have to be kept in order by whoever edits
 * them. The community category below holds this same object, so a change here shows in both
 * places.
 */
export const FRAUD_GUIDE: HelpQuestion = {
  question: FRAUD_GUIDE_QUESTION,
  paragraphs: [
    '1. 冒充客服：官方客服不会索要密码、短信验证码，也不会要求你转账或共享屏幕。请只通过本页的「联系客服」找到我们。',
    '2. 账号与道具交易：对方以“资金冻结”“缴纳保证金”为由让你继续付款的，都是诈骗。不要在陌生人指定的网站交易。',
    '3. 低价代充与免费皮肤：不要扫描来历不明的二维码，不要在他人发来的链接里登录游戏或社交账号。',
    '4. 陪玩与代练私下转账：请在平台内下单和付款。私下转账没有订单记录，出现纠纷时平台无法为你追回。',
    '5. 刷单兼职与投资理财：凡是需要先垫钱的兼职、承诺稳赚不赔的项目，都不要参与。',
    '6. 冒充好友借钱：转账前先通过电话核实。遇到可疑情况，请保留聊天记录并举报；已有损失的，请立即拨打 110。',
  ],
};

/**
 * The order of the entries is the order of the categories, and the order in each array is that of
 * its questions. A category name may appear only once: a second entry with the same name would
 * replace the questions of the first. Step texts are given without a number, since article adds
 * it.
 */
const content = new Map([
  [
    COMMUNITY_CATEGORY,
    [
      article(
        '如何创建和加入社区？',
        'community-create-join',
        [
          ['entry', '点击「添加服务器」', '点击窗口最左侧的加号「添加服务器」。'],
          [
            'create',
            '创建自己的服务器',
            '想建立自己的社区，选择「创建服务器」，填写「服务器名称」、选择「关联游戏」后点击「创建」。',
          ],
          ['join', '加入朋友的服务器', '想加入朋友的社区，选择「加入服务器」，粘贴邀请链接或服务器 ID 后确认。'],
        ],
        '也可以点击标题栏的「搜索社区...」，按名称寻找感兴趣的社区。',
      ),
      article(
        '如何管理频道权限？',
        'community-channel-permissions',
        [
          ['entry', '打开「服务器设置」', '点击频道列表上方的服务器名称，选择「服务器设置」。'],
          ['roles', '设置角色权限', '在「角色权限」中为每个角色开启或关闭权限，它们对整个服务器生效。'],
          [
            'channel',
            '单独设置一个频道',
            '想单独限制某个频道，右键点击它并选择「编辑频道」，在权限中添加允许的身份组或成员后保存。',
          ],
        ],
        '只有服务器的创建者和拥有相应管理权限的成员才能看到这些入口。',
      ),
      article(
        '如何邀请好友？',
        'community-invite-friends',
        [
          ['entry', '选择「邀请好友」', '点击频道列表上方的服务器名称，选择「邀请好友」。'],
          ['friends', '直接邀请好友', '在「私信」或「好友」列表中找到对方，点击「邀请」，对方会收到一条私信。'],
          ['link', '复制邀请链接', '对方还不是你的好友时，选好「有效期」并点击「复制邀请」，把链接发给对方。'],
        ],
        '链接过期后无法再使用，重新复制一条即可。',
      ),
      FRAUD_GUIDE,
    ],
  ],
  [
    '语音相关问题',
    [
      article(
        '听不到别人的声音怎么办？',
        'voice-cannot-hear',
        [
          ['panel', '确认耳机没有静音', '查看频道列表下方的语音面板，确认语音已连接，并且耳机图标没有被划掉。'],
          ['device', '选择扬声器', '打开「设置」中的「语音设置」，在「扬声器」中选择你正在使用的耳机或音箱。'],
          ['volume', '调高扬声器音量', '调高「扬声器音量」，然后点击「保存」。'],
        ],
        '仍然听不到时，请检查 Windows 音量合成器中 Zovo 是否被静音，再重新进入语音频道。',
      ),
      article(
        '别人听不到我的声音怎么办？',
        'voice-cannot-speak',
        [
          ['panel', '确认麦克风已开启', '查看频道列表下方的语音面板，确认麦克风图标没有被划掉。'],
          [
            'device',
            '选择麦克风',
            '打开「设置」中的「语音设置」，在「麦克风」中选择正确的设备；点击「麦克风测试」可以检查系统默认麦克风是否有声音。',
          ],
          ['mode', '检查语音输入模式', '检查「语音输入模式」：选择按键说话时，只有按住快捷键别人才能听到你。'],
        ],
        '提示无法访问麦克风时，请在 Windows 的隐私设置中允许桌面应用使用麦克风。',
      ),
      article(
        '如何调节麦克风音量？',
        'voice-adjust-mic-volume',
        [
          ['entry', '打开「设置」', '点击窗口左下角的头像，选择「设置」。'],
          ['volume', '拖动「麦克风音量」', '进入「语音设置」，拖动「麦克风音量」滑块。'],
          ['save', '保存更改', '点击底部的「保存」，新的音量立即生效。'],
        ],
        '环境嘈杂时，可以在同一页开启「AI智能降噪」。',
      ),
    ],
  ],
  [
    '加速相关问题',
    [
      article(
        '如何开启游戏加速？',
        'accelerator-start',
        [
          ['entry', '打开「加速器」', '点击窗口最左侧的闪电图标「加速器」。'],
          ['game', '选择游戏', '在「选择游戏」中点击要加速的游戏，找不到时可以搜索。'],
          [
            'start',
            '点击「开始加速」',
            '选好区服后点击「开始加速」。首次加速时 Windows 会请求管理员权限，请选择“是”。',
          ],
        ],
        '加速会消耗剩余时长，游戏结束后记得停止加速。',
      ),
      article(
        '如何选择加速节点？',
        'accelerator-node-selection',
        [
          ['entry', '打开「区域和节点」', '在「加速器」中选好游戏，点击「切换区域和节点」。'],
          ['region', '选择区服', '在「选择区服」中选择你的游戏账号所在的区服。'],
          ['node', '选择节点', '在「选择节点」中挑选延迟较低的节点，点击「一键加速」。'],
        ],
        '游戏中延迟或丢包升高时，可以换一个节点再试。',
      ),
    ],
  ],
]);

/**
 * Taken from the map, so a new category has to be added in just one place. The list is built once,
 * when the module loads, and would not follow a later change to the map.
 */
const BUILTIN_HELP_CATEGORIES = [...content.keys()];

/**
 * The ReadonlyMap type keeps users of this object from changing the shared map through it, but
 * only at compile time.
 */
export const BUILTIN_HELP_CONTENT: HelpContent = { categories: BUILTIN_HELP_CATEGORIES, content };
