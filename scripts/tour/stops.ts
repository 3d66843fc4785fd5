// Every screen and dialog of the main window. Screenshots, the accessibility test and the evening's measurement all
// walk this list: a new screen gets a line here.
import { layer, type Step, type Stop, type Target, tabs, view } from './stop.ts';
import {
  asCompanion,
  guildPage,
  orderPage,
  orderVoiceRoom,
  ownRoom,
  realNameChecked,
  unpaidOrderPage,
} from './tourist.ts';

/**
 * The selector matters where a tab shares its name with something else, as 预约组队 does in the school
 * hall.
 */
const tab = (name: string | RegExp): Target => ({ name, in: '[role=tab]' });
const rail = (name: string): Target => ({ name, in: 'nav' });
const channel = (name: string): Target => ({ name, in: '[aria-label=频道]' });
/**
 * 阿飞 is also a friend and a speaker in the voice channel; the selector keeps the search to the
 * member list.
 */
const member = (name: string): Target => ({ name, in: '[aria-label=成员]' });
/**
 * Clicks nothing: it makes the steps after it wait until the new page shows its title.
 */
const heading = (name: string | RegExp): Step => ({ sees: { name, in: ':is(h1, h2)' } });
/**
 * Goes to 发现 and waits for a heading with any text, since which pane shows first doesn't matter,
 * and then clicks the pane's name.
 */
const pane = (name: string): Step[] => [rail('发现'), heading(/./), name];

/**
 * Waits for the room 熟人局, whose card `room-password` needs. The steps of an inner stop start from
 * the one around it: for `deletion` they are 个人中心, 设置, 账号设置 and 注销账号. That is why `create-guild`
 * repeats the click on 添加服务器, while `ledger` doesn't repeat the way to the backpack.
 */
const lobby = view('lobby', [...pane('组队大厅'), { sees: '熟人局' }], {
  inside: [
    layer('create-room', ['创建房间']),
    layer('room-password', [{ name: /^进入/, in: 'article[aria-label=熟人局] button' }]),
    layer('search', ['搜索社区...']),
    layer('invite-reward', ['邀请有礼']),
    layer('help', ['帮助与反馈']),
    layer('close-question', [{ name: '关闭', in: 'header' }]),
    layer('add-guild', ['添加服务器']),
    layer('create-guild', ['添加服务器', '创建服务器']),
    layer('join-guild', ['添加服务器', '加入服务器']),
    layer('own-card', ['个人中心']),
    layer('sign-out', ['个人中心', '退出登录']),
    layer('backpack', ['个人中心', '我的背包'], { inside: [layer('ledger', ['余额：'])] }),
    layer('energy', ['能量补给站'], {
      inside: [layer('ledger', ['能量明细']), layer('article', ['霓虹声波头像框']), layer('redeem', ['兑换 CDK'])],
    }),
    layer('settings', ['个人中心', '设置'], {
      inside: [
        view('account', ['账号设置'], { inside: [layer('deletion', ['注销账号'])] }),
        ...tabs({
          privacy: '隐私设置',
          games: '游戏管理',
          voice: '语音设置',
          overlay: '屏幕覆盖',
          notifications: '通知设置',
          changes: '更新记录',
          system: '系统设置',
        }),
        view('help', ['帮助反馈'], { inside: [layer('feedback', ['问题反馈'])] }),
      ],
    }),
  ],
});

/**
 * The pane's name alone doesn't show that its list has loaded; 立即报名 does, and `apply` clicks it.
 */
const bounties = view('bounties', [...pane('任务悬赏'), { sees: '立即报名' }], {
  inside: [
    layer('publish', ['发布悬赏']),
    layer('details', ['查看详情']),
    layer('apply', ['立即报名']),
    layer('manage', ['管理悬赏']),
    layer('own', ['我的悬赏'], { inside: tabs({ published: '我发布的', credit: '信用中心' }) }),
  ],
});

/**
 * `real-name` and `onboarding` click the same 陪玩入驻. What opens depends on realNameChecked, so
 * `onboarding` sets it to true first and back to false when it leaves. `review` is nested in
 * `service` because the two filled fields and the click on 下一步 lead to it.
 */
const companions = view('companions', [...pane('陪玩服务'), { sees: '一键下单' }], {
  inside: [
    layer('details', ['查看柚子茶主页'], {
      inside: [layer('picture', [/的游戏截图 1$/]), layer('report', ['举报']), view('reviews', [tab(/^评价/)])],
    }),
    layer('booking', ['一键下单']),
    layer('orders', ['我的订单'], { inside: [view('order', ['查看订单'])] }),
    layer('real-name', ['陪玩入驻']),
    layer('onboarding', [realNameChecked(true), '陪玩入驻', { sees: '主玩段位' }], {
      inside: [
        layer('introduction', ['查看填写示例 / 编辑介绍']),
        view('service', [{ fill: '主玩段位', text: '钻石' }, { fill: '个人介绍', text: '中单' }, '下一步：服务设置'], {
          inside: [view('review', ['预览并提交'], { inside: [layer('agreement', [/^(阅读协议|我已确认以上资料)/])] })],
        }),
      ],
      leave: ['关闭弹窗', realNameChecked(false)],
    }),
  ],
});

/** The pane reads the user's own profile when it opens. */
const reopenCompanions: Step[] = [...pane('热门社区'), heading('热门社区'), '陪玩服务'];
/**
 * The leave of both stops that open with asCompanion. A layer without `leave` would just be
 * closed, and the changed state would carry over to the stops after it.
 */
const leaveCompanionship: Step[] = ['关闭弹窗', asCompanion()];

/**
 * The state has to change before the pane is reopened, or else the pane would still show the
 * profile it read earlier, without the way to 陪玩后台.
 */
const workspace = layer('workspace', [asCompanion(1), ...reopenCompanions, '陪玩后台'], {
  inside: tabs({
    orders: tab('订单管理'),
    reviews: tab('评价管理'),
    profile: tab('服务资料'),
    income: tab('收益与提现'),
    credit: tab('信用中心'),
    rules: tab('服务细则'),
  }),
  leave: leaveCompanionship,
});

/**
 * Opens the menu anew for each entry, as these stops start from the channel with no menu open.
 */
const guildMenu = (entry: string): Step[] => ['打开服务器菜单', entry];
const channelMenu = (entry: string): Step[] => [{ rightClick: channel('开黑招募') }, entry];
/**
 * A string target must equal the element's whole text, so this has to match the message in the
 * service's data to the letter.
 */
const MESSAGE = '拍了，等我找找';
/**
 * Waits for the guild's own title, because the previous guild's channels could still be on screen
 * and a channel there may have the same name.
 */
const ownGuild: Step[] = [rail('峡谷夜猫子'), heading('峡谷夜猫子')];

/**
 * 预览图片 shows that the messages have loaded, pictures included; the stops for the picture and the
 * message menu rely on it. `search` is a view within the page and not a layer, so it names its own
 * way out: the button that opened it. The stops in `server-settings` that remove or transfer
 * something end at the dialog that asks about it.
 */
const textChannel = view(
  'text-channel',
  [...ownGuild, channel('闲聊大厅'), heading('闲聊大厅'), { sees: '预览图片' }],
  {
    inside: [
      layer('picture', ['预览图片']),
      layer('emoji', ['表情']),
      layer('quick-messages', ['快捷消息']),
      layer('message-menu', [{ rightClick: MESSAGE }]),
      layer('delete-message', [{ rightClick: MESSAGE }, '删除消息']),
      layer('member-card', [member('阿飞')]),
      layer('member-menu', [{ rightClick: member('阿飞') }]),
      layer('member-profile', [{ rightClick: member('阿飞') }, '用户资料']),
      layer('companion', [member('阿飞'), '查看资料 · 预约下单']),
      view('search', ['频道搜索'], { leave: ['频道搜索'] }),
      layer('guild-menu', ['打开服务器菜单']),
      layer('invite', guildMenu('邀请好友')),
      layer('create-category', guildMenu('创建分组')),
      layer('create-channel', guildMenu('创建频道')),
      layer('notifications', guildMenu('通知设置')),
      layer('nickname', guildMenu('修改服务器昵称')),
      layer('channel-menu', [{ rightClick: channel('开黑招募') }]),
      layer('edit-channel', channelMenu('编辑频道'), { inside: tabs({ permissions: '权限' }) }),
      layer('clone-channel', channelMenu('克隆频道')),
      layer('lock-channel', channelMenu('频道加密')),
      layer('delete-channel', channelMenu('删除频道')),
      layer('server-settings', guildMenu('服务器设置'), {
        inside: [
          view('channels', ['频道管理'], { inside: [layer('transfer', [{ name: '公告', in: 'label' }, /^转移/])] }),
          view('roles', ['角色权限'], { inside: [layer('delete', [/^删除角色 /])] }),
          view('members', ['服务器成员'], { inside: [layer('remove', ['管理 阿飞', '服务器成员管理', '踢出服务器'])] }),
          view('blacklist', ['服务器黑名单'], { inside: [layer('add', [/^添加/])] }),
          layer('delete', ['删除服务器']),
        ],
      }),
    ],
  },
);

/**
 * Waits for 内容管理, which `manager` clicks. The picture for `cover` is a file of the repository,
 * given relative to its root.
 */
const communityHome = view('community-home', [...ownGuild, channel('社区主页'), { sees: '内容管理' }], {
  inside: [
    layer('post', ['新人看这里：服务器公约']),
    layer('editor', ['发布'], { inside: [layer('link', ['链接']), layer('time', ['选择发布时间'])] }),
    layer('cover', [{ upload: '编辑主页封面图', file: 'resources/images/logo.png' }]),
    layer('manager', ['内容管理'], { inside: tabs({ drafts: tab(/^草稿箱/) }) }),
  ],
});

/**
 * Shared by the two stops that enter a voice channel or room, so that the next stop doesn't begin
 * in voice.
 */
const hangUp: Step[] = ['离开语音'];

/**
 * Joining takes a double click, and the chat button shows that it worked. `switch` needs the
 * running call: it double-clicks a voice channel of another guild while still connected to this
 * one.
 */
const voiceChannel = view('voice-channel', [...ownGuild, { doubleClick: channel('五排上分') }, { sees: /^打开聊天/ }], {
  inside: [
    view('chat', [/^打开聊天/], { leave: ['关闭聊天'] }),
    layer('member-menu', [{ rightClick: { name: '阿飞', in: 'article' } }]),
    layer('microphone-test', ['语音感应', '试麦']),
    layer('music', ['背景伴奏']),
    layer('share', ['共享屏幕']),
    layer('switch', [rail('英雄联盟开黑社区'), { doubleClick: channel('大乱斗，随便玩玩') }]),
  ],
  leave: hangUp,
});

/**
 * ownRoom comes before the pane is opened, so that the lobby's list already includes the room.
 * `^=` matches the start of the card's label, which is enough to pick this room's button. After
 * hanging up, it waits for 招募大厅, or the next stop's first click could fall on the page that is
 * being left.
 */
const teamRoom = view(
  'team-room',
  [
    ownRoom('五排上分，缺辅助'),
    ...pane('组队大厅'),
    { name: /^进入/, in: 'article[aria-label^=五排上分] button' },
    { sees: '邀请好友加入房间' },
  ],
  {
    inside: [layer('invite', ['邀请好友加入房间']), layer('edit', ['编辑房间信息'])],
    leave: [...hangUp, heading('招募大厅')],
  },
);

/**
 * 预约组队 is both a tab of the page and an entry in the dialog. `schedule` can use the bare name
 * because the search stays in the uppermost layer; `scheduled` has no layer open and asks for the
 * tab.
 */
const schoolHall = view('school-hall', [guildPage('滨江理工大学', 'recruit'), { sees: tab('预约组队') }], {
  inside: [
    layer('launch', ['发起组队']),
    layer('schedule', ['发起组队', '预约组队']),
    view('scheduled', [tab('预约组队')], { inside: [layer('team', ['详情'])] }),
  ],
});

/**
 * The heading 我的游戏 belongs to the page itself, so waiting for it keeps the inner stops from
 * searching the page before.
 */
const accelerator = view('accelerator', [rail('加速器'), heading('我的游戏')], {
  inside: [
    layer('nodes', ['切换区域和节点'], { inside: tabs({ list: tab('选择节点') }) }),
    layer('launch-settings', ['游戏启动设置']),
    layer('redeem', ['兑换 CDK']),
  ],
});

/**
 * The order counts, since state left by one stop is what the next one finds. A stop at this level
 * has to open from any page, so each begins with the rail, an address or a step from tourist.ts.
 * Names such as `ledger` and `order` occur more than once and tell a stop apart only together with
 * those around it.
 */
export const stops: Stop[] = [
  lobby,
  view('universities', [...pane('高校社区'), { sees: /热门高校/ }], {
    inside: [
      layer('verification', [/去认证/]),
      layer('application', [{ fill: '搜索学校', text: '云岭大学' }, /^申请创建高校社区/], {
        leave: ['取消', '清除学校搜索'],
      }),
    ],
  }),
  view('popular', [...pane('热门社区'), heading('热门社区')]),
  bounties,
  companions,
  workspace,
  // After the workspace: a window that last knew its user as an approved companion goes on polling for orders.
  layer('application-status', [asCompanion(0), ...reopenCompanions, '入驻进度'], { leave: leaveCompanionship }),
  view('home', [{ go: '/home' }, heading('好友')], {
    inside: [layer('add-friend', ['添加好友']), layer('friend-menu', [{ rightClick: '阿飞' }])],
  }),
  textChannel,
  communityHome,
  view('guild-level', [...ownGuild, /^Lv\./, heading('服务器等级')], { inside: [layer('rules', ['规则说明'])] }),
  voiceChannel,
  teamRoom,
  view('recruit-hall', [guildPage('绝地求生开黑社区', 'recruit'), heading('绝地求生开黑社区'), heading('招募大厅')], {
    inside: [layer('create-room', ['创建房间'])],
  }),
  schoolHall,
  view('school-home', [guildPage('滨江理工大学'), heading('滨江理工大学'), '社区主页', heading('本校组队')]),
  accelerator,
  view('order', [orderPage, { sees: '返回陪玩服务' }]),
  view('order-voice', [orderVoiceRoom, { sees: '退出语音' }], {
    inside: [layer('order', ['订单详情']), layer('leave', ['退出语音'])],
    leave: ['退出语音', '确认退出语音'],
  }),
  view('cashier', [unpaidOrderPage, { sees: '支付宝扫码付款' }], {
    inside: [view('cancel', ['取消订单', { sees: '其他' }])],
  }),
  view('redeem-page', [{ go: '/cdk' }, heading('活动兑换')]),
  view('terms', [{ go: '/terms' }, heading('用户协议')]),
  view('privacy', [{ go: '/privacy' }, heading('隐私政策')]),
  view('expired-invitation', [{ go: '/i/ABCDEF' }, { sees: /邀请/ }], { leave: [{ go: '/discover' }] }),
];
