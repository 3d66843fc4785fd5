/*
 * Fills world.catalogue with the content that is not tied to one user: texts and notices, feature
 * flags, banners, advertisements and release notes. Compact rows are mapped into full records,
 * with ids given by position and images drawn by picture. Nothing is read from the rest of the
 * world, but some banner links contain ids that other seeders assign.
 */
import { picture } from '../art/picture.ts';
import type { Advertisement } from '../rules/catalogue.ts';
import type { World } from '../world.ts';

export function addCatalogue(world: World): void {
  const { catalogue } = world;
  // An advertisement has no field for a game, so its id picks the one to draw. Both image sizes
  // use this, which keeps their subject the same.
  const adGame = (ad: { id: number }) => (ad.id === 1 ? '饥荒联机版' : 'Apex英雄');

  // Maintenance and the client notice are disabled but have complete texts, so switching enabled
  // on is enough to have something to show.
  catalogue.sections = {
    support: { enabled: true, qq: '100000', working_hours: '09:00-24:00', feedback_enabled: true },
    maintenance: {
      enabled: false,
      title: '系统维护中',
      message: '服务正在维护，预计 23:30 恢复。\n请稍后再试。',
      allow_login: true,
    },
    client_notice: {
      enabled: false,
      version: '1',
      title: '平台公告',
      content: '今晚 23:00 至 23:30 语音服务将短暂升级，通话可能重新连接一次。',
      level: 'info',
      dismissible: true,
    },
    legal: {
      terms: {
        title: '用户协议',
        version: '1.2',
        effective_date: '2026-01-01',
        sections: [
          { title: '友善交流', content: '请尊重每一位队友。不发布违法内容，不骚扰他人，不冒充他人。' },
          { title: '你的账号', content: '账号由你本人使用，也由你负责。\n请不要把验证码和密码告诉任何人。' },
          { title: '违反约定', content: '违反约定的账号可能被限制使用部分功能，情节严重的会被注销。' },
        ],
      },
    },
  };
  catalogue.flags = {
    accelerator_service: true,
    accelerator_cdk_redeem: true,
    energy_supply_station: true,
    shop_exchange: true,
    invite_activity: true,
    university_community: true,
    customer_service: true,
    community_read_only: false,
  };
  // Each row is title, description, tag, target, game and slogan. The target's scheme decides
  // which of the two link fields receives it, and the other stays empty: the third row starts with
  // https and fills link_url. The numbers in the links must follow the seeds: 101 is the first
  // guild's id, and 1003 is the id of the person whom the last banner names.
  catalogue.banners = [
    ['今晚，找到你的队友', '房间正在招募，语音一开就上分', '组队大厅', 'zovo://discover', '无畏契约', '缺一个，来吗？'],
    ['夜猫子五排赛', '周六晚八点，五个人一条心', '活动', 'zovo://channels/101/recruit', '英雄联盟', '周六晚八点见'],
    [
      '邀请好友，一起拿能量',
      '完成首次开黑，双方都有奖励',
      '福利',
      'https://zovo.example/invite',
      '双人成行',
      '带上朋友一起玩',
    ],
    ['看看谁在线', '老队友们今晚都在', '好友', 'zovo://home', '绝地求生', '就等你上线了'],
    ['想当社区管家？', '私信橘子汽水，聊聊你的车队', '招募', 'zovo://dm/1003', '永劫无间', '管家招募中'],
  ].map(([title, description, tag, target, game, slogan], index) => ({
    id: index + 1,
    title: String(title),
    description: String(description),
    tag: String(tag),
    tag_icon: '',
    image_url: picture.banner(String(game), 1280, 400, String(slogan)),
    zovo_url: target?.startsWith('zovo://') ? target : '',
    link_url: target?.startsWith('https://') ? target : '',
  }));
  const ads: Advertisement[] = [
    {
      id: 1,
      title: '夏夜开黑季',
      description: '连续七天开黑，领取限定头像框',
      action_text: '去看看',
      zovo_url: 'zovo://discover',
    },
    { id: 2, title: '找回老队友', description: '他们最近都在线', action_text: '打开好友', zovo_url: 'zovo://home' },
  ].map((ad) => ({ ...ad, image_url: picture.banner(adGame(ad), 800, 450, ad.title) }));
  // Both slots spread these settings. The const assertion keeps the literal type of 'carousel',
  // which would otherwise widen to string.
  const slot = { display_mode: 'carousel' as const, carousel_interval_seconds: 5 };
  // The sidebar has the same advertisements with the same ids and links, but redraws each image at
  // 480 by 240, since its shape differs from that of the popup.
  catalogue.slots = {
    home_popup: { ...slot, width: 800, height: 450, ads },
    server_sidebar_top: {
      ...slot,
      width: 480,
      height: 240,
      ads: ads.map((ad) => ({ ...ad, image_url: picture.banner(adGame(ad), 480, 240, ad.title) })),
    },
  };
  // Newest first, so id 1 is the latest release and a new row at the top renumbers the others.
  catalogue.releaseNotes = [
    ['1.0.0', '2026-08-01', '· 语音频道支持主持人模式\n· 组队大厅可以按游戏筛选\n· 修复若干问题'],
    ['0.9.2', '2026-07-10', '· 私信可以发送文件\n· 悬浮窗可以只显示正在说话的人'],
    ['0.9.0', '2026-06-18', '· 第一个公开测试版本'],
  ].map(([version, release_date, content], index) => ({
    id: index + 1,
    version: String(version),
    release_date: String(release_date),
    content: String(content),
  }));
}
