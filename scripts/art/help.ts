// The pictures of the help articles: sketches of the client, with a ring around what to press. Flat colours keep them small.
import * as kit from '../../ui/kit/display/icons.ts';
import { circle, ink, type Picture, picture, rect } from './drawing.ts';
import { type Glyph, pathOf } from './icons.ts';

const FIELD = '#101113';
const QUIET = '#34363d';

const box = (x: number, y: number, w: number, h: number, colour: string, r = 6) =>
  rect(x, y, w, h, r, `fill="${colour}"`);
/**
 * Takes the bounds of the control itself and draws 4 px outside them on each side. Pass it after
 * the parts it surrounds, or they cover it.
 */
const ring = (x: number, y: number, w: number, h: number) =>
  rect(x - 4, y - 4, w + 8, h + 8, 9, `fill="none" stroke="${ink.gold}" stroke-width="2"`);
/**
 * `y` is the middle of the line, not the baseline: 5 px further down centres text of 14 px, so a
 * label and its control can share one `y`. The text goes into the markup as it is and must not
 * contain `<` or `&`.
 */
const words = (x: number, y: number, text: string, colour = ink.text, rest = '') =>
  `<text x="${x}" y="${y + 5}" font-size="14" font-family="'Noto Sans CJK SC','Microsoft YaHei UI',sans-serif" fill="${colour}" ${rest}>${text}</text>`;
/**
 * `x` and `y` are the centre: a 24-unit icon shrinks to 20 px, and half of that is subtracted.
 */
const glyph = (x: number, y: number, icon: Glyph, colour = ink.text) =>
  `<path transform="translate(${x - 10} ${y - 10}) scale(.833)" d="${pathOf(icon)}" fill="none" stroke="${colour}" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"/>`;
/** Placeholder bars for irrelevant text. */
const lines = (x: number, y: number, widths: number[]) =>
  widths.map((w, i) => box(x, y + i * 28, w, 8, ink.line, 4)).join('');
const sketch = (...parts: string[]) => picture(560, 280, box(0, 0, 560, 280, ink.page, 0), ...parts);

/** The main window: rail, channel list and conversation. */
const mainWindow = (...above: string[]) =>
  sketch(
    box(0, 0, 56, 280, ink.night, 0),
    box(56, 0, 176, 280, ink.room, 0),
    box(12, 12, 32, 32, '#4361ee', 10),
    box(12, 54, 32, 32, '#11998e', 10),
    box(12, 96, 32, 32, ink.raised, 10),
    glyph(28, 112, kit.PlusIcon, ink.accent),
    glyph(28, 208, kit.BoltIcon, ink.muted),
    circle(28, 252, 16, 'fill="#c2618c"'),
    words(72, 26, '我的服务器'),
    glyph(210, 26, kit.ChevronDownIcon, ink.muted),
    lines(72, 66, [96, 120, 80, 108]),
    lines(260, 38, [180, 250, 140, 220, 170, 110]),
    box(252, 228, 288, 36, ink.raised),
    ...above,
  );

/**
 * `y` must be the centre of an icon that mainWindow draws in the rail, such as 112 or 208. The
 * label's box allows 14 px per character, the width of a Chinese one at this font size, plus 12 on
 * either side: three characters give 66.
 */
const pointAt = (y: number, label: string) =>
  mainWindow(ring(12, y - 16, 32, 32), box(60, y - 16, label.length * 14 + 24, 32, QUIET), words(72, y, label));

/**
 * `chosen` must equal one of the items exactly, since indexOf would otherwise give -1 and put the
 * ring above the first. For the second item of a menu at y 46, the text is centred on 106 and the
 * ring surrounds 94 to 118.
 */
const menu = (x: number, y: number, items: string[], chosen: string) =>
  mainWindow(
    box(x, y, 164, items.length * 36 + 12, QUIET, 10),
    ...items.map((item, i) => words(x + 18, y + 24 + i * 36, item, item === chosen ? ink.text : ink.muted)),
    ring(x + 10, y + 12 + items.indexOf(chosen) * 36, 144, 24),
  );
const serverMenu = (chosen: string) =>
  menu(62, 46, ['邀请好友', '服务器设置', '创建分组', '创建频道', '通知设置'], chosen);

/**
 * `chosen` counts the buttons from the left: 0 is the microphone, 1 the headphones.
 */
const voicePanel = (chosen: 0 | 1) =>
  mainWindow(
    box(64, 188, 160, 82, ink.raised, 10),
    words(76, 208, '语音已连接', ink.green),
    ...[kit.MicIcon, kit.HeadphonesIcon, kit.ScreenIcon].map(
      (icon, i) => box(76 + i * 48, 228, 40, 30, QUIET) + glyph(96 + i * 48, 243, icon),
    ),
    ring(76 + chosen * 48, 228, 40, 30),
  );

/** A control that ends at the right edge `x`, vertically centred on `y`. */
type Control = (x: number, y: number) => string;
/**
 * Returns a function because the position is known only when form lays out the rows.
 */
const field =
  (text: string): Control =>
  (x, y) =>
    box(x - 180, y - 15, 180, 30, FIELD) + words(x - 170, y, text, ink.muted);
/**
 * Shows 80 percent: 144 of the 180 px are filled, and the knob sits at that point, 36 px before
 * the right end.
 */
const slider: Control = (x, y) =>
  box(x - 180, y - 2, 180, 4, QUIET) + box(x - 180, y - 2, 144, 4, ink.accent) + circle(x - 36, y, 8, 'fill="#fff"');
const toggle: Control = (x, y) => box(x - 38, y - 10, 38, 20, ink.accent, 10) + circle(x - 10, y, 7, 'fill="#fff"');
/**
 * The selected state is the same circle with a stroke of 5, which leaves a hole of radius 3.5 in
 * the middle.
 */
const radio =
  (on: boolean): Control =>
  (x, y) =>
    circle(x - 9, y, 6, `fill="none" stroke="${on ? ink.accent : ink.muted}" stroke-width="${on ? 5 : 1.5}"`);
const note =
  (text: string, colour = ink.muted): Control =>
  (x, y) =>
    words(x, y, text, colour, 'text-anchor="end"');
const button =
  (text: string): Control =>
  (x, y) => {
    // Again 14 px per character, plus 14 on either side. Four characters make 84, so the start
    // button of accelerator, which ends at 516, begins at 432, where its ring in `articles` is
    // placed.
    const width = text.length * 14 + 28;
    return (
      box(x - width, y - 15, width, 30, ink.accent) + words(x - width / 2, y, text, '#04292b', 'text-anchor="middle"')
    );
  };

type Row = [label: string, control: Control];
/**
 * Rows are 48 px apart, and `chosen` is the index of the ringed one. Four rows are the most that
 * fit: the fourth is centred on y 234, while a fifth would be at 282, below the picture's edge.
 */
const form = (x: number, title: string, rows: Row[], chosen: number) =>
  words(x, 44, title, ink.text, 'font-weight="700"') +
  rows.map(([label, control], i) => words(x, 90 + i * 48, label) + control(x + 332, 90 + i * 48)).join('') +
  ring(x - 6, 73 + chosen * 48, 344, 34);

/**
 * The form starts at 114 and is 332 wide, which leaves 24 px to each side of the panel.
 */
const dialog = (title: string, rows: Row[], chosen: number) =>
  sketch(box(0, 0, 560, 280, ink.night, 0), box(90, 14, 380, 252, ink.raised, 16), form(114, title, rows, chosen));

/**
 * `tab` must be one of `tabs`: it places the highlight in the sidebar and is also the form's
 * title.
 */
const settings = (tabs: string[], tab: string, rows: Row[], chosen: number) =>
  sketch(
    box(0, 0, 160, 280, ink.room, 0),
    box(12, 28 + tabs.indexOf(tab) * 38, 136, 32, ink.deep),
    ...tabs.map((name, i) => words(26, 44 + i * 38, name, name === tab ? ink.text : ink.muted)),
    form(194, tab, rows, chosen),
  );

const voiceTab = (rows: Row[], chosen: number) =>
  settings(['个人资料', '账号设置', '隐私设置', '游戏管理', '语音设置', '屏幕覆盖'], '语音设置', rows, chosen);
/**
 * The articles point into this list by index, and one reuses its first three rows, so a new order
 * would move their rings to other controls.
 */
const DEVICES: Row[] = [
  ['麦克风', field('与系统一致')],
  ['麦克风音量', slider],
  ['扬声器', field('与系统一致')],
  ['扬声器音量', slider],
];

const invitation = (chosen: number) =>
  dialog(
    '邀请好友',
    [
      ['好友 A', button('邀请')],
      ['好友 B', button('邀请')],
      ['有效期', field('7 天')],
      ['邀请链接', button('复制邀请')],
    ],
    chosen,
  );

/**
 * `highlight` is a finished ring, painted last. The callers repeat the coordinates of the parts
 * drawn here, so moving a part means moving its ring in `articles` too.
 */
const accelerator = (highlight: string) =>
  sketch(
    box(24, 20, 512, 116, ink.room, 10),
    lines(44, 44, [140]),
    words(44, 100, '切换区域和节点', ink.muted),
    glyph(156, 100, kit.ChevronDownIcon, ink.muted),
    button('开始加速')(516, 100),
    words(24, 160, '选择游戏'),
    ...['#4361ee', '#11998e', '#f76b1c', '#3a4656'].map(
      (colour, i) => box(24 + i * 131, 182, 119, 78, colour, 10) + glyph(83 + i * 131, 221, kit.GamepadIcon),
    ),
    highlight,
  );
const nodes = (chosen: number) =>
  dialog(
    '区域和节点',
    [
      ['选择区服', field('亚服')],
      ['节点一', note('28 ms', ink.green)],
      ['节点二', note('86 ms')],
      ['', button('一键加速')],
    ],
    chosen,
  );

/**
 * Article, then step, then picture. The order of the steps counts, because it supplies the numbers
 * in the file names.
 */
const articles: Record<string, Record<string, Picture>> = {
  'community-create-join': {
    entry: pointAt(112, '添加服务器'),
    create: dialog(
      '创建你的服务器',
      [
        ['服务器图标', (x, y) => glyph(x - 12, y, kit.ImageIcon, ink.muted)],
        ['服务器名称', field('我的服务器')],
        ['关联游戏', field('请选择关联游戏')],
        ['', button('创建')],
      ],
      1,
    ),
    join: dialog(
      '加入服务器',
      [
        ['通过邀请链接或服务器 ID 加入现有社区', () => ''],
        ['邀请链接', field('粘贴到这里')],
        ['', () => ''],
        ['', button('加入服务器')],
      ],
      1,
    ),
  },
  'community-channel-permissions': {
    entry: serverMenu('服务器设置'),
    roles: settings(
      ['基本信息', '频道管理', '角色权限', '服务器成员', '服务器黑名单'],
      '角色权限',
      [
        ['查看频道', toggle],
        ['管理频道', toggle],
        ['发送消息', toggle],
      ],
      1,
    ),
    channel: menu(140, 72, ['频道免打扰', '邀请', '编辑频道', '克隆频道'], '编辑频道'),
  },
  'community-invite-friends': { entry: serverMenu('邀请好友'), friends: invitation(0), link: invitation(3) },
  'voice-cannot-hear': { panel: voicePanel(1), device: voiceTab(DEVICES, 2), volume: voiceTab(DEVICES, 3) },
  'voice-cannot-speak': {
    panel: voicePanel(0),
    device: voiceTab(DEVICES, 0),
    mode: voiceTab(
      [
        ['语音输入模式', () => ''],
        ['自由发言', radio(true)],
        ['按 F2 说话', radio(false)],
      ],
      1,
    ),
  },
  'voice-adjust-mic-volume': {
    entry: menu(52, 112, ['我的背包', '邀请有礼', '设置', '退出登录'], '设置'),
    volume: voiceTab(DEVICES, 1),
    save: voiceTab([...DEVICES.slice(0, 3), ['注意，你没有保存更改', button('保存')]], 3),
  },
  'accelerator-start': {
    entry: pointAt(208, '加速器'),
    game: accelerator(ring(24, 182, 119, 78)),
    start: accelerator(ring(432, 85, 84, 30)),
  },
  'accelerator-node-selection': { entry: accelerator(ring(38, 86, 132, 28)), region: nodes(0), node: nodes(1) },
};

/**
 * The first step of 'voice-cannot-hear' becomes help/voice-cannot-hear/step-1-panel.png. Inserting
 * a step renames all later ones of its article, and art.ts only writes files, so those with the
 * old names stay in the folder.
 */
export const helpPictures: Record<string, Picture> = Object.fromEntries(
  Object.entries(articles).flatMap(([folder, steps]) =>
    Object.entries(steps).map(([name, drawn], index) => [`help/${folder}/step-${index + 1}-${name}.png`, drawn]),
  ),
);
