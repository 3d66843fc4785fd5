/*
 * Lays out the interface kit on one scrolling page, in three columns with the icon grid beneath
 * them. The sections share module constants but no state: each keeps its own, so operating a
 * control re-renders only its section. Controls receive their value from that state and hand
 * changes back through a setter. Where an example needs slow work, it waits on `pause` instead of
 * making a request.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Calendar } from '../../kit/controls/calendar.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Pager } from '../../kit/controls/pager.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { Row } from '../../kit/controls/row.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { Slider } from '../../kit/controls/slider.tsx';
import { Switch } from '../../kit/controls/switch.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import * as icons from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { Spinner } from '../../kit/display/spinner.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { Wordmark } from '../../kit/display/wordmark.tsx';
import { sleep } from '../../kit/flow.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { Menu, MenuItem, MenuLine } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { type ToastMessage, Toasts } from '../../kit/layers/toasts.tsx';

/**
 * Each name labels a swatch and each value holds its classes. The class names are written out in
 * full because Tailwind finds classes by scanning the source text; one assembled from the name,
 * such as `bg-` plus a variable, would get no style. Entries with a text class do so because the
 * inherited text colour would not suit that background.
 */
const colours = {
  window: 'bg-window',
  rail: 'bg-rail',
  panel: 'bg-panel',
  page: 'bg-page',
  raised: 'bg-raised',
  hover: 'bg-hover',
  line: 'bg-line',
  text: 'bg-text text-window',
  accent: 'bg-accent text-on-accent',
  danger: 'bg-danger text-black',
  warning: 'bg-warning text-window',
  success: 'bg-success text-window',
};

/**
 * Used both as options of the game `Select` and as the filter `Chips`. The initial state 'lol' in
 * both sections must stay one of these values, or nothing would be selected at first.
 */
const games = [
  { value: 'lol', label: '英雄联盟', hint: 'PC' },
  { value: 'delta', label: '三角洲行动', hint: 'PC / 手游' },
  { value: 'valorant', label: '无畏契约', hint: 'PC' },
  { value: 'naraka', label: '永劫无间', hint: 'PC' },
];

/**
 * Built once at module level, so re-rendering neither repeats the work nor gives the list a new
 * array. IDs count from 0 and names from 1: the row with ID 0 is called 第 1 位成员, and the last one
 * has ID 9999 and number 10000.
 */
const members = Array.from({ length: 10_000 }, (_, index) => ({ id: index, name: `第 ${index + 1} 位成员` }));

/**
 * Returns the promise, so that a component which awaits its handler has two seconds in which to
 * show its busy state. Returning nothing would end the handler at once.
 */
const pause = () => sleep(2000);

/** Shows every kit component in each of its states. */
export default function Gallery() {
  // The page scrolls inside `main`, which takes the full height of its parent. `items-start` lets
  // each column keep its own height instead of stretching to the tallest one.
  return (
    <main className="h-full overflow-y-auto bg-page px-8 py-7">
      <header className="mb-7 flex items-end gap-4">
        <Wordmark className="w-46 text-text" />
        <p className="pb-3 text-muted">一个人能开局，一群人才叫开黑。</p>
      </header>
      <div className="grid grid-cols-3 items-start gap-x-8">
        <div>
          <Foundations />
          <Buttons />
          <Lists />
        </div>
        <div>
          <Inputs />
          <Choices />
        </div>
        <div>
          <Layers />
          <States />
          <LongList />
        </div>
      </div>
      <Icons />
    </main>
  );
}

/**
 * Gives each group the same heading and bottom margin. It holds no state, so whatever changes
 * inside belongs to the component that renders it.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="mb-7">
      <h2 className="mb-3 text-note text-faint">{title}</h2>
      {children}
    </section>
  );
}

/**
 * The swatches follow the order in which `colours` is written, since `Object.entries` keeps
 * insertion order for such string keys. A colour added there appears here without further changes.
 * The lines below it go through the text sizes from the largest to the smallest.
 */
function Foundations() {
  return (
    <>
      <Section title="颜色">
        <div className="grid grid-cols-4 gap-2">
          {Object.entries(colours).map(([name, look]) => (
            <div
              key={name}
              className={`flex h-13 items-end rounded-s border border-line px-2 py-1.5 text-hint ${look}`}
            >
              {name}
            </div>
          ))}
        </div>
      </Section>
      <Section title="字号">
        <p className="text-hero font-bold">今晚，找到你的队友</p>
        <p className="text-title font-semibold">正在招募</p>
        <p className="text-lead font-semibold">峡谷夜猫子</p>
        <p>正文：语音一开就上分</p>
        <p className="text-note text-muted">说明：1,204 个房间</p>
        <p className="text-hint text-faint">辅助：20:14</p>
      </Section>
    </>
  );
}

function Buttons() {
  // One flag drives the label, the pressed look and the icon of the microphone button, so they
  // can't disagree. The label names what a click will do, not the current state: while muted it
  // offers to switch the microphone on.
  const [muted, setMuted] = useState(false);
  // The refresh button differs from the one marked `busy`: its handler returns the promise from
  // `pause`, while the other has a fixed busy prop and stays that way. The unread badge is
  // positioned absolutely, so its wrapping span must stay `relative` to keep it at the corner of
  // the button.
  return (
    <Section title="按钮">
      <div className="flex flex-wrap items-center gap-2.5">
        <Button look="primary">确认</Button>
        <Button>取消</Button>
        <Button look="danger">删除</Button>
        <Button look="ghost">以后再说</Button>
        <Button look="ghost-danger">移除</Button>
        <Button round>关注</Button>
        <Button look="primary" busy>
          提交中…
        </Button>
        <Button look="primary" disabled>
          发送
        </Button>
        <Button onClick={pause}>刷新</Button>
        <Button size="s" look="primary">
          <icons.PlusIcon />
          创建房间
        </Button>
        <Button size="s">加入 3/5</Button>
        <Button size="s" disabled>
          已满员
        </Button>
      </div>
      <Button size="l" look="primary" className="mt-3 w-full">
        注册/登录
      </Button>
      <div className="mt-3 flex items-center gap-2">
        <IconButton
          label={muted ? '开启麦克风' : '关闭麦克风'}
          look="filled"
          on={muted}
          onClick={() => setMuted(!muted)}
        >
          {muted ? <icons.MicOffIcon className="text-danger-text" /> : <icons.MicIcon />}
        </IconButton>
        <IconButton label="屏幕共享" look="filled">
          <icons.ScreenShareIcon />
        </IconButton>
        <IconButton label="挂断" look="danger">
          <icons.HangUpIcon />
        </IconButton>
        <IconButton label="搜索">
          <icons.SearchIcon />
        </IconButton>
        <IconButton label="成员" on>
          <icons.UsersIcon />
        </IconButton>
        <IconButton label="设置" disabled>
          <icons.GearIcon />
        </IconButton>
        <IconButton label="关闭" look="filled" size="s" round>
          <icons.CloseIcon />
        </IconButton>
        <span className="relative">
          <IconButton label="消息">
            <icons.ChatIcon />
          </IconButton>
          <UnreadBadge count={3} className="absolute -top-1.5 -right-1.5" />
        </span>
      </div>
    </Section>
  );
}

/**
 * The rows differ only in their props: plain, selected with `on`, emphasised with `hot`, and
 * disabled. `end` accepts any content, here a badge in one row and the plain text "3 / 5" in
 * another. No row has a handler, so a click changes nothing here.
 */
function Lists() {
  return (
    <Section title="列表">
      <div className="grid gap-0.5 rounded-m bg-panel p-2">
        <Row icon={<icons.HashIcon />}>公告</Row>
        <Row icon={<icons.HashIcon />} on>
          闲聊大厅
        </Row>
        <Row icon={<icons.HashIcon />} hot end={<UnreadBadge count={5} withShadow={false} />}>
          开黑招募
        </Row>
        <Row icon={<icons.SpeakerIcon />} hot end="3 / 5">
          五排上分
        </Row>
        <Row icon={<icons.LockIcon />} disabled>
          管理员频道
        </Row>
      </div>
    </Section>
  );
}

/**
 * At 34 px each, 10,000 rows would be 340,000 px tall, so the list needs the fixed height from
 * `h-40` to scroll within. `rowHeight` is given as a number and has to agree with the real height
 * of a `Row`; if the row's styling changes, this number must follow. `itemKey` uses the ID, which
 * is unique across `members`.
 */
function LongList() {
  return (
    <Section title="一万行的列表">
      <VirtualList
        label="成员"
        items={members}
        itemKey={(member) => member.id}
        rowHeight={34}
        className="h-40 rounded-m bg-panel p-2"
      >
        {(member) => <Row icon={<icons.UserIcon />}>{member.name}</Row>}
      </VirtualList>
    </Section>
  );
}

/**
 * Rendered both as a section of the page and as the body of the dialog in `Layers`. Each copy has
 * its own state, so typing in one leaves the other unchanged. Nothing in here may therefore rely
 * on being on the page only once, such as a fixed element ID.
 */
function Inputs() {
  // Five characters long, so the counter beside the label starts at "5/20". The 20 is written
  // twice, in the counter and in `maxLength`, and both must change together.
  const [name, setName] = useState('峡谷夜猫子');
  // Two digits fail the test for exactly four, so the field shows its error from the start.
  // Entering 1234 clears it, while 12345 or 12a4 brings it back.
  const [password, setPassword] = useState('12');
  // These 20 characters make the counter start at "20/200".
  const [about, setAbout] = useState('今晚八点半五排，还差一个辅助，会开团的来');
  const [game, setGame] = useState('lol');
  // Fields with an empty `onChange` are fixed samples: their value is a constant, so typing
  // doesn't alter them. `Labelled` passes its control props to a function, which must spread them
  // onto the `Select` for the label to belong to it. The last select has no options at all, to
  // show the empty list along with its placeholder.
  return (
    <Section title="输入">
      <div className="grid grid-cols-1 gap-3.5">
        <Field label="服务器名称" aside={`${name.length}/20`} maxLength={20} value={name} onChange={setName} />
        <Field
          label="房间密码"
          value={password}
          onChange={setPassword}
          error={/^\d{4}$/.test(password) ? undefined : '请输入 4 位数字'}
        />
        <Field
          label="验证码"
          value=""
          onChange={() => {}}
          placeholder="请输入验证码"
          end={
            <button type="button" className="text-note text-accent">
              获取验证码
            </button>
          }
        />
        <Field
          aria-label="搜索"
          value=""
          onChange={() => {}}
          placeholder="搜索服务器、邀请码"
          start={<icons.SearchIcon />}
        />
        <Field label="手机号码" value="138 0000 0000" onChange={() => {}} disabled />
        <TextArea label="招募说明" aside={`${about.length}/200`} value={about} onChange={setAbout} />
        <Labelled label="关联游戏">
          {(control) => <Select {...control} options={games} value={game} onChange={setGame} allowClear searchable />}
        </Labelled>
        <Select label="声音质量" options={[]} value="" onChange={() => {}} placeholder="请选择声音质量" />
      </div>
    </Section>
  );
}

function Choices() {
  // The two ends of the range as ISO dates, in order. They lie in different months, so the range
  // crosses the boundary between the months of the two-month calendar.
  const [days, setDays] = useState(['2026-03-10', '2026-04-02']);
  // Shared by two switches, the second showing the opposite. At the start the first is on and the
  // second off; switching the second on passes true, stores false and so turns the first off. Both
  // looks are therefore always visible together.
  const [on, setOn] = useState(true);
  // The same pairing for the round and the square checkbox: exactly one of them is ticked at a
  // time.
  const [remember, setRemember] = useState(true);
  // Each radio compares itself with this single value, so selecting one clears the other. The
  // shared `name` makes the browser treat them as one group.
  const [choice, setChoice] = useState('tray');
  // Shown beside the slider as "64%". The fixed width and `tabular-nums` keep the text from
  // shifting the layout as the digits change.
  const [volume, setVolume] = useState(64);
  const [way, setWay] = useState('code');
  // Holds a `value` from `games`, not a label.
  const [chip, setChip] = useState('lol');
  // The unread badges get 0, 9, 99 and 150, which covers nothing unread and counts of one, two and
  // three digits. These numbers double as React keys, so a repeated count would clash.
  return (
    <>
      <Section title="选择">
        <div className="flex items-center gap-4">
          <Switch label="开机自启动" checked={on} onChange={setOn} />
          <Switch label="隐身" checked={!on} onChange={(next) => setOn(!next)} />
          <Switch label="不可用" checked disabled onChange={() => {}} />
          <Checkbox shape="round" checked={remember} onChange={setRemember}>
            下次自动登录
          </Checkbox>
          <Checkbox checked={!remember} onChange={(next) => setRemember(!next)}>
            不再提示
          </Checkbox>
        </div>
        <div className="mt-4 flex gap-5">
          <Radio name="close" checked={choice === 'tray'} onSelect={() => setChoice('tray')}>
            最小化到系统托盘
          </Radio>
          <Radio name="close" checked={choice === 'quit'} onSelect={() => setChoice('quit')}>
            退出程序
          </Radio>
        </div>
        <div className="mt-4 flex items-center gap-3 text-muted">
          <icons.SpeakerLowIcon />
          <Slider label="扬声器音量" value={volume} onChange={setVolume} />
          <span className="w-9 text-right text-note tabular-nums">{volume}%</span>
        </div>
      </Section>
      <Section title="日历">
        <Calendar
          label="选择日期范围"
          range
          selects
          months={2}
          min="2024-01-01"
          max="2030-12-31"
          value={days}
          onChange={setDays}
        />
      </Section>
      <Section title="标签与筛选">
        <Tabs
          label="登录方式"
          size="l"
          tabs={[
            { value: 'code', label: '验证码登录' },
            { value: 'password', label: '账号登录' },
          ]}
          value={way}
          onChange={setWay}
        />
        <Chips label="游戏" chips={games} value={chip} onChange={setChip} className="mt-4" />
        <div className="mt-4 flex items-center gap-3">
          {[0, 9, 99, 150].map((count) => (
            <UnreadBadge key={count} count={count} />
          ))}
          <Tag>管理员</Tag>
          <Tag tone="quiet">机器人</Tag>
          <Tag tone="success">空闲</Tag>
          <Tag tone="warning">离开</Tag>
          <Tag tone="danger">忙碌</Tag>
        </div>
      </Section>
    </>
  );
}

function Layers() {
  // `anchor` is set while the menu is open and doubles as the condition for rendering it, so the
  // menu always has an element to attach to. `toggle` is the button's click handler, which is why
  // the simulated click below opens the menu.
  const menu = usePopup();
  const menuButton = useRef<HTMLButtonElement>(null);
  const [asks, setAsks] = useState(false);
  const [creates, setCreates] = useState(false);
  // The IDs 1 and 2 can't collide with later ones, which are millisecond timestamps. Two toasts
  // exist from the start, so both looks show without a click.
  const [toasts, setToasts] = useState<ToastMessage[]>([
    { id: 1, type: 'success', message: '已复制邀请链接' },
    { id: 2, type: 'error', message: '操作失败，请稍后重试' },
  ]);
  // Open the menu, so that screenshots include it.
  useEffect(() => menuButton.current?.click(), []);
  // Appends through an updater function, so it builds on the latest list even if other toasts were
  // added or dismissed since the last render.
  const say = (type: ToastMessage['type'], message: string) =>
    setToasts((shown) => [...shown, { id: Date.now(), type, message }]);
  return (
    <Section title="对话框、菜单与通知">
      <div className="flex flex-wrap gap-2.5">
        <Button onClick={() => setAsks(true)}>离开服务器</Button>
        <Button onClick={() => setCreates(true)}>创建房间</Button>
        <Button onClick={() => say('info', '阿飞加入了五排上分')}>通知</Button>
        <Button
          onClick={async () => {
            // The notice appears at once and is taken away after two seconds. Filtering by type is
            // needed because `say` doesn't return the ID; it removes every network toast,
            // including one from a second click. The updater form matters here too: the `toasts`
            // captured before the wait would bring back any that were dismissed meanwhile.
            say('network', '网络连接已中断');
            await pause();
            setToasts((shown) => shown.filter((toast) => toast.type !== 'network'));
          }}
        >
          断网
        </Button>
      </div>
      <Button ref={menuButton} onClick={menu.toggle} className="mt-2.5 mb-64" aria-haspopup="menu">
        <icons.MoreIcon />
        更多
      </Button>
      {menu.anchor && (
        <Menu anchor={menu.anchor} onClose={menu.close}>
          <MenuItem icon={<icons.UserIcon />} onSelect={() => {}}>
            查看资料
          </MenuItem>
          <MenuItem icon={<icons.ChatIcon />} onSelect={() => {}} end="Enter">
            私信
          </MenuItem>
          <MenuItem icon={<icons.BellOffIcon />} checked onSelect={() => {}}>
            消息免打扰
          </MenuItem>
          <MenuItem icon={<icons.UserPlusIcon />} disabled onSelect={() => {}}>
            添加好友
          </MenuItem>
          <MenuLine />
          <MenuItem icon={<icons.FlagIcon />} danger onSelect={() => {}}>
            举报
          </MenuItem>
        </Menu>
      )}
      <ConfirmDialog
        open={asks}
        onClose={() => setAsks(false)}
        onConfirm={async () => {
          // Closing after the wait keeps the dialog open while the confirmation is pending.
          // Without the `await` it would vanish at once and its waiting state could not be seen.
          await pause();
          setAsks(false);
        }}
        title="离开服务器？"
        content="离开「峡谷夜猫子」后，需要新的邀请才能再次加入。"
        confirmText="离开"
      />
      <Dialog
        open={creates}
        onClose={() => setCreates(false)}
        title="创建房间"
        subtitle="房间在最后一人离开后解散"
        footer={
          <>
            <Button onClick={() => setCreates(false)}>取消</Button>
            <Button look="primary" onClick={() => setCreates(false)}>
              创建
            </Button>
          </>
        }
      >
        <Inputs />
      </Dialog>
      <Toasts toasts={toasts} onDismiss={(id) => setToasts((shown) => shown.filter((toast) => toast.id !== id))} />
    </Section>
  );
}

function States() {
  // Starts on the first of three pages. The pager reports the page it wants and shows it only once
  // this state has changed.
  const [page, setPage] = useState(1);
  // The retry handlers are `pause` itself, so retrying waits two seconds and then leaves the
  // failure in place. The skeletons get different widths to resemble lines of text.
  return (
    <Section title="载入、空态与失败">
      <div className="grid gap-2.5">
        <Skeleton className="h-3 w-7/10" />
        <Skeleton className="h-3" />
        <Skeleton className="h-3 w-9/20" />
        <Spinner />
        <div className="mt-2 rounded-m bg-panel">
          <EmptyState title="还没有消息">
            <Button size="s">去打个招呼</Button>
          </EmptyState>
        </div>
        <div className="rounded-m bg-panel">
          <FailedState hint="请检查你的网络" onRetry={pause} />
        </div>
        <LoadingState className="rounded-m bg-panel" />
        <MessageLine onRetry={pause}>更新记录加载失败</MessageLine>
        <MessageLine tone="info">服务进行中</MessageLine>
        <Pager label="分页" page={page} pages={3} onChange={setPage} />
      </div>
    </Section>
  );
}

/**
 * Walks over all exports of the icons module, so a new icon appears here by itself, and anything
 * exported there must be a component that renders without props. A module namespace lists its
 * exports in alphabetical order, whatever their order in the source. The caption drops the suffix:
 * `MicOffIcon` becomes "MicOff".
 */
function Icons() {
  return (
    <Section title="图标">
      <div className="grid grid-cols-12 gap-y-4 rounded-m bg-panel py-5">
        {Object.entries(icons).map(([name, Icon]) => (
          <div key={name} className="grid justify-items-center gap-1.5 text-text">
            <Icon />
            <span className="text-[10px] text-faint">{name.replace('Icon', '')}</span>
          </div>
        ))}
      </div>
    </Section>
  );
}
