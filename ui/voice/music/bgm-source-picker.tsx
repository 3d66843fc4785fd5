/*
 * Lets the user choose what is captured as background music, one program or the whole system
 * output, and at what volume, then hands that choice to the caller. Opening the dialog loads the
 * program list through a function that checks support and permission first and reports a problem
 * by throwing its message. The dialog derives the selected program and whether starting is allowed
 * from that list, while the list view only renders rows and reports clicks. No capture is started
 * here.
 */
import { useState } from 'react';
import type { SoundingProcess } from '../../../bridge/payloads.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { Slider } from '../../kit/controls/slider.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { GridIcon, MusicIcon, SpeakerIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { desktop } from '../../service/desktop.ts';
import { type ShellList, useShellList } from '../react/use-shell-list.ts';
import { DESKTOP_ONLY, isPermitted, isSupported, NOT_PERMITTED, UNSUPPORTED } from './capture-access.ts';

/**
 * In "all" mode `pid` is undefined, whereas `Music.start` takes null for the whole system, so the
 * two have to be mapped.
 */
export interface BgmChoice {
  mode: 'single' | 'all';
  /** Only in "single" mode. */
  pid?: number;
  volume: number;
}

interface BgmSourcePickerProps {
  open: boolean;
  onClose: () => void;
  onStart: (choice: BgmChoice) => void;
}

/**
 * The raw icon bytes are replaced by a data URL, which can be used directly as a picture source.
 */
type Program = Omit<SoundingProcess, 'icon'> & { icon?: string };

const MODES = [
  { value: 'single', label: '指定音源' },
  { value: 'all', label: '全部音源' },
] as const;

/**
 * Maps each byte to one character, since `btoa` accepts only character codes up to 255. With
 * format "png" and the bytes 72 and 105, the result is "data:image/png;base64,SGk=". A missing
 * icon, or one that can't be converted, gives undefined, so a single bad icon doesn't fail the
 * whole list.
 */
function iconUrl({ icon }: SoundingProcess): string | undefined {
  try {
    return (
      icon &&
      `data:image/${icon.format};base64,${btoa(Array.from(icon.data, (byte) => String.fromCharCode(byte)).join(''))}`
    );
  } catch {
    return undefined;
  }
}

/**
 * Support is checked before permission because `isPermitted` may request the permission, which is
 * pointless on an unsupported system. The thrown texts matter: the dialog compares the error with
 * `NOT_PERMITTED`.
 */
async function listPrograms(): Promise<Program[]> {
  const capture = desktop.processAudioCapture;
  if (!capture) throw new Error(DESKTOP_ONLY);
  if (!(await isSupported(capture))) throw new Error(UNSUPPORTED);
  if (!(await isPermitted(capture))) throw new Error(NOT_PERMITTED);
  return (await capture.getProcessList()).map((one) => ({ ...one, icon: iconUrl(one) }));
}

/** Picks the audio source for background music. Mode and volume are kept while it is mounted. */
export function BgmSourcePicker({ open, onClose, onStart }: BgmSourcePickerProps) {
  const programs = useShellList(open, listPrograms, '获取音源进程失败');
  const [mode, setMode] = useState<BgmChoice['mode']>('single');
  const [volume, setVolume] = useState(100);
  const [chosen, setChosen] = useState<Program>();
  const [search, setSearch] = useState('');
  const [wasOpen, setWasOpen] = useState(open);
  // Setting state while rendering makes React render again before it shows anything, so the old
  // search text doesn't flash up. The comparison keeps this from looping.
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setSearch('');
  }
  // The list is refetched at every opening, which resets the choice to the first program.
  const selected = programs.items.find((one) => one === chosen) ?? programs.items[0];
  // An empty list blocks "single" mode, which needs a program, but not "all" mode. Loading and a
  // denied permission block both.
  const blocked = programs.loading || programs.error === NOT_PERMITTED || (mode === 'single' && !selected);

  // Uses the derived selection, so the first program is started even if the user never clicked a
  // row.
  const start = () => {
    onStart({ mode, pid: mode === 'single' ? selected?.pid : undefined, volume });
    onClose();
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="背景伴奏"
      footer={
        <Button look="primary" disabled={blocked} onClick={start}>
          开始伴奏
        </Button>
      }
    >
      <Tabs label="音源" tabs={MODES} value={mode} onChange={setMode} className="mt-1" />
      <div className="mt-4 flex h-72 flex-col gap-2">
        {mode === 'single' ? (
          <>
            <SearchBox placeholder="搜索程序名称" value={search} onChange={setSearch} className="shrink-0" />
            <div className="min-h-0 grow overflow-y-auto rounded-m bg-panel p-1.5">
              <Programs programs={programs} search={search} selected={selected} onSelect={setChosen} />
            </div>
            <p className="h-4.5 shrink-0 text-hint text-muted">
              {programs.items.length > 0 && `共 ${programs.items.length} 个可采集程序`}
            </p>
          </>
        ) : (
          <EmptyState
            icon={<SpeakerIcon />}
            title="将采集系统整体音频输出（所有正在播放的程序混音）。仅 Windows 支持，macOS 无法采集系统音频；如需指定单个程序，请切换到「指定音源」。"
            className="grow rounded-m bg-panel px-10"
          />
        )}
      </div>
      <div className="mt-3 flex items-center gap-3">
        <span className="shrink-0">音量</span>
        <Slider label="音量" value={volume} onChange={setVolume} />
        <span className="w-7 shrink-0 text-right text-muted tabular-nums">{volume}</span>
      </div>
    </Dialog>
  );
}

interface ProgramsProps {
  programs: ShellList<Program>;
  search: string;
  selected?: Program;
  onSelect: (program: Program) => void;
}

function Programs({ programs: { items, loading, error }, search, selected, onSelect }: ProgramsProps) {
  if (loading) return <LoadingState className="h-full" />;
  if (error) return <FailedState title={error} className="h-full" />;
  // An empty search matches every name, and " Play " becomes "play", which finds "Player".
  // Filtering affects only the rows shown, not the selection.
  const wanted = search.trim().toLowerCase();
  const found = items.filter(({ name }) => name.toLowerCase().includes(wanted));
  if (found.length === 0) {
    // Tells an empty list apart from a search without matches.
    const title = items.length === 0 ? '未发现正在播放音频的程序' : '无匹配的程序';
    return <EmptyState icon={<MusicIcon />} title={title} className="h-full" />;
  }
  return found.map((program) => (
    <Radio
      key={program.pid}
      name="program"
      checked={program === selected}
      onSelect={() => onSelect(program)}
      className="flex h-11 flex-row-reverse gap-3 rounded-s px-3 hover:bg-raised has-checked:bg-raised"
    >
      <span className="grow truncate">{program.name}</span>
      <Picture src={program.icon} fallback={<GridIcon className="text-muted" />} className="size-5 shrink-0" />
    </Radio>
  ));
}
