import type { ScreenShareSource } from '../../../bridge/payloads.ts';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { CheckIcon, MonitorIcon, ScreenShareIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import type { ShellList } from '../react/use-shell-list.ts';

export type SourceTab = 'app' | 'screen';

const TAB_NAMES = { app: '程序', screen: '屏幕' };
const TABS = (['app', 'screen'] as const).map((value) => ({ value, label: TAB_NAMES[value] }));

export const sourcesOf = (sources: readonly ScreenShareSource[], tab: SourceTab) =>
  sources.filter(({ type }) => type === (tab === 'app' ? 'window' : 'screen'));

interface ShareSourcesProps {
  sources: ShellList<ScreenShareSource>;
  tab: SourceTab;
  onTab: (tab: SourceTab) => void;
  selected?: ScreenShareSource;
  onSelect: (source: ScreenShareSource) => void;
}

/** The windows and screens that the desktop shell can share. */
export function ShareSources({ sources, tab, onTab, selected, onSelect }: ShareSourcesProps) {
  const shown = sourcesOf(sources.items, tab);
  return (
    <div className="flex min-w-0 grow flex-col gap-3">
      <Tabs label="共享内容" tabs={TABS} value={tab} onChange={onTab} />
      <div className="grow basis-0 overflow-y-auto rounded-m bg-panel p-3">
        {sources.loading ? (
          <LoadingState className="h-full" />
        ) : sources.error ? (
          <FailedState title={sources.error} className="h-full" />
        ) : shown.length === 0 ? (
          <EmptyState icon={<MonitorIcon />} title={`未发现可共享的${TAB_NAMES[tab]}`} className="h-full" />
        ) : (
          <div className="grid grid-cols-3 gap-3">
            {shown.map((source) => (
              <SourceTile key={source.id} source={source} chosen={source === selected} onSelect={onSelect} />
            ))}
          </div>
        )}
      </div>
    </div>
  );
}

type TileProps = Pick<ShareSourcesProps, 'onSelect'> & { source: ScreenShareSource; chosen: boolean };

function SourceTile({ source, chosen, onSelect }: TileProps) {
  return (
    <button
      type="button"
      aria-pressed={chosen}
      title={source.name}
      onClick={() => onSelect(source)}
      className="group relative min-w-0 rounded-s text-hint text-muted hover:text-text aria-pressed:text-text"
    >
      <span className="grid aspect-video place-items-center overflow-hidden rounded-s border-2 border-transparent bg-window transition-colors group-hover:border-hover group-aria-pressed:border-accent">
        <Picture src={source.thumbnail} fallback={<MonitorIcon />} className="size-full min-h-0 object-contain" />
      </span>
      <span className="mt-1.5 block truncate">{source.name}</span>
      {chosen && (
        <CheckIcon strokeWidth={3} className="absolute top-1.5 right-1.5 rounded-full bg-accent p-1 text-on-accent" />
      )}
    </button>
  );
}

/** In a plain browser the source is chosen later, in the browser's own dialog. */
export function BrowserSources() {
  return (
    <EmptyState
      icon={<ScreenShareIcon />}
      title={'点击"开始共享"后选择屏幕'}
      hint="浏览器安全限制要求通过系统弹窗授权选源"
      className="grow rounded-m bg-panel"
    />
  );
}
