/*
 * Lets the user choose a region, optionally a node in it, and start the acceleration with them.
 * Tab, region and node list form one `choice` that is replaced together, and each region brings
 * its own list. Nodes are requested when the node tab is first shown, not when a region is
 * clicked. A list that is left behind, by another region or by closing, is dropped first so that
 * it requests no more pages.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import type { AcceleratorServer } from '../../service/accelerator.ts';
import { desktop } from '../../service/desktop.ts';
import { toast } from '../../service/window/toast-store.ts';
import { type AcceleratorNode, createNodeList } from './node-list.ts';
import { NodeTable } from './node-table.tsx';

interface SwitchNodeModalProps {
  open: boolean;
  onClose: () => void;
  gameName?: string;
  regions: AcceleratorServer[];
  selectedRegion?: AcceleratorServer;
  ensureSdkReady: () => Promise<boolean>;
  /**
   * Without a node, the region alone was chosen.
   */
  onConfirm: (region: AcceleratorServer, node?: AcceleratorNode) => void;
}

const TABS = [
  { value: 'region', label: '选择区服' },
  { value: 'node', label: '选择节点' },
] as const;
type Tab = (typeof TABS)[number]['value'];

export const SwitchNodeModal = resetOnOpen(function SwitchNodeModal({
  open,
  onClose,
  gameName,
  regions,
  selectedRegion,
  ensureSdkReady,
  onConfirm,
}: SwitchNodeModalProps) {
  // Each region has a list of its own, so a node is never paired with another region.
  const choiceOf = (region?: AcceleratorServer) => ({
    openedWith: selectedRegion,
    tab: 'region' as Tab,
    region,
    list: createNodeList(region?.id ?? 0, { bridge: desktop.accelerator, ensureSdkReady, toast }),
  });
  // The function form creates the first list once instead of on every render.
  const [choice, setChoice] = useState(() => choiceOf(selectedRegion));
  // The selected region can change while the dialog is open, and the draft then starts over from
  // it. Setting state during rendering makes React render again at once; `openedWith` then equals
  // the new region, so this does not loop. A region the user clicks leaves `openedWith` equal to
  // `selectedRegion` and is therefore kept.
  if (open && choice.openedWith !== selectedRegion) setChoice(choiceOf(selectedRegion));
  const { tab, region, list } = choice;

  const chooseRegion = (next: AcceleratorServer) => {
    // Clicking the current region again keeps its list with the nodes already loaded.
    if (next === region) return;
    // The old list may still be waiting for the library, and its request would then move the
    // shared paging cursor.
    list.drop();
    setChoice(choiceOf(next));
  };
  const showTab = (next: Tab) => {
    // Without a region the list has id 0 and would refuse to load, leaving an unexplained empty
    // table.
    if (next === 'node' && !region) return toast('info', '请先选择区服');
    // Coming back to the tab does not request the nodes again; after a failure the table offers
    // the retry.
    if (next === 'node') void list.loadOnce();
    setChoice({ ...choice, tab: next });
  };
  // Cancelling, dismissing and confirming all end here, so the list is dropped in each case.
  const close = () => {
    list.drop();
    onClose();
  };
  const confirm = () => {
    // A node counts only while its tab is shown. Someone who picks a node and then returns to the
    // regions confirms the region alone.
    const node = tab === 'node' ? list.get().selected : undefined;
    console.log('[switch-node-modal] confirm tab=', tab, 'regionId=', region?.id, 'nodeId=', node?.id ?? '(none)');
    if (region) onConfirm(region, node);
    close();
  };

  return (
    <Dialog
      open={open}
      onClose={close}
      title="切换区域和节点"
      width={560}
      height={520}
      footer={
        <>
          {tab === 'node' && (
            <>
              <Picture src="/images/logo.webp" className="size-9 rounded-s" />
              <div className="min-w-0 grow leading-4.5">
                <p className="truncate text-note font-medium">{gameName || '游戏名称'}</p>
                <p className="truncate text-hint text-muted">{region?.server_name || '选择区服'}</p>
              </div>
              <Button onClick={close}>取消</Button>
            </>
          )}
          <Button look="primary" onClick={confirm} className={tab === 'region' ? 'grow' : ''}>
            一键加速
          </Button>
        </>
      }
    >
      <div className="flex h-full flex-col gap-3">
        <Tabs label="区域和节点" tabs={TABS} value={tab} onChange={showTab} />
        <div className="min-h-0 grow">
          {tab === 'node' ? (
            <NodeTable list={list} />
          ) : (
            <div className="grid max-h-full grid-cols-3 gap-2.5 overflow-y-auto pt-1">
              {regions.map((one) => (
                <button
                  key={`${one.id} ${one.server_name}`}
                  type="button"
                  aria-pressed={one === region}
                  onClick={() => chooseRegion(one)}
                  className="h-11 truncate rounded-s bg-hover px-3 -outline-offset-2 transition hover:brightness-112 aria-pressed:bg-accent-soft aria-pressed:font-medium aria-pressed:text-accent aria-pressed:inset-ring"
                >
                  {one.server_name}
                </button>
              ))}
            </div>
          )}
        </div>
      </div>
    </Dialog>
  );
});
