import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { recordsOf } from '../../kit/record.ts';
import { companionDelete, companionError, companionGet, companionPost } from '../../service/companion/companion.ts';
import { EVIDENCE_TYPES, takesEvidence, validateOrderEvidenceFile } from '../../service/companion/companion-order.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { pickFile } from '../../service/pictures/pick-image.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { sendOnce } from '../../service/send-once.ts';
import { useAction } from '../parts/action.tsx';
import { localDate } from '../parts/local-time.ts';
import { uploadMarketplaceFile } from '../parts/upload.ts';
import { LIST_POLL_MS } from './order-queries.ts';

interface OrderEvidence {
  id: number;
  object_key: string;
  note?: string;
  /** Set on the viewer's own uploads. */
  can_delete?: boolean;
  created_at?: string;
}

const MOST_OWN = 6;

const pathOf = (orderId: number) => `/api/orders/${orderId}/evidence`;

const evidenceQuery = (orderId: number) => ({
  queryKey: ['order-evidence', orderId],
  queryFn: async ({ signal }: { signal: AbortSignal }) =>
    recordsOf(await companionGet<OrderEvidence[]>(pathOf(orderId), signal)),
  refetchInterval: LIST_POLL_MS,
  retry: false,
  meta: { silent: true },
});

const unclear = (doubt: string) => `未能确认结果，${doubt}，请先查看履约凭证`;

async function uploadOrderEvidence(orderId: number, file: File, note: string): Promise<void> {
  validateOrderEvidenceFile(file);
  const object_key = await uploadMarketplaceFile(file, 'order_evidence', {
    preset: 'album',
    failureText: () => '凭证上传失败，请重试',
  });
  await sendOnce({
    send: () => companionPost(pathOf(orderId), { object_key, note: note.trim() }),
    record: evidenceQuery(orderId),
    isDone: (images) => images.some((image) => image.object_key === object_key),
    unclear: unclear('凭证可能已上传'),
  });
}

/** Screenshots of the game results, from both parties. */
export function OrderEvidenceSection({ orderId, status }: { orderId: number; status: number }) {
  const record = evidenceQuery(orderId);
  const query = useQuery(record);
  const action = useAction();
  const [note, setNote] = useState('');
  const [previewedId, setPreviewedId] = useState<number>();
  const images = recordsOf(query.data);
  // The next image moves under the pointer when one is deleted.
  const settled = useSettled(false, images.map(({ id }) => id).join());
  const previewed = images.find(({ id }) => id === previewedId);
  const uploading = action.running === 'upload';

  const upload = async () => {
    const file = await pickFile(EVIDENCE_TYPES.join(','));
    if (!file) return;
    action.run(async () => {
      await uploadOrderEvidence(orderId, file, note);
      setNote('');
      await refreshQueries(record.queryKey);
    }, 'upload');
  };
  const remove = (id: number) =>
    action.run(async () => {
      await sendOnce({
        send: () => companionDelete(`${pathOf(orderId)}/${id}`),
        record,
        isDone: (left) => left.every((image) => image.id !== id),
        unclear: unclear('凭证可能已删除'),
      });
      setPreviewedId((shown) => (shown === id ? undefined : shown));
      await refreshQueries(record.queryKey);
    });

  return (
    <section aria-label="履约凭证" className="grid gap-3">
      <div>
        <h4 className="text-lead font-semibold">履约凭证</h4>
        <p className="text-hint text-muted">
          双方可查看游戏结算截图；服务结束后可上传，每人最多 6 张，每张不超过 10MB。
        </p>
      </div>
      <MessageLine onRetry={action.error ? undefined : query.refetch}>
        {action.error || (query.isError && companionError(query.error))}
      </MessageLine>
      {images.length > 0 ? (
        <ul className="grid grid-cols-[repeat(auto-fill,minmax(150px,1fr))] gap-3">
          {images.map((image) => (
            <Tile
              key={image.id}
              image={image}
              busy={action.busy || !settled}
              onOpen={() => setPreviewedId(image.id)}
              onDelete={() => remove(image.id)}
            />
          ))}
        </ul>
      ) : (
        (query.data || !query.isError) && (
          <p className="rounded-m border border-dashed border-line py-5 text-center text-note text-muted">
            {query.data ? '暂无履约凭证' : '正在读取凭证…'}
          </p>
        )
      )}
      {takesEvidence(status) && images.filter((image) => image.can_delete).length < MOST_OWN && (
        <div className="flex items-center gap-2.5">
          <Field
            aria-label="凭证说明"
            placeholder="凭证说明（选填）"
            maxLength={200}
            value={note}
            onChange={setNote}
            disabled={action.busy}
            className="grow"
          />
          <Button
            ignoreDoubleClick
            busy={uploading}
            disabled={action.busy && !uploading}
            onClick={() => void upload()}
            className="h-10 w-28"
          >
            {uploading ? '上传中…' : '+ 上传凭证'}
          </Button>
        </div>
      )}
      {previewed && <Preview image={previewed} onClose={() => setPreviewedId(undefined)} />}
    </section>
  );
}

const altOf = (image: OrderEvidence) => image.note || '游戏结算截图';

interface TileProps {
  image: OrderEvidence;
  busy: boolean;
  onOpen: () => void;
  onDelete: () => void;
}

function Tile({ image, busy, onOpen, onDelete }: TileProps) {
  const whose = image.can_delete ? '我' : '对方';
  return (
    <li className="relative min-w-0 text-hint">
      <button
        type="button"
        aria-label={`查看${whose}上传的凭证`}
        onClick={onOpen}
        className="mb-1.5 block w-full overflow-hidden rounded-s bg-window transition hover:brightness-112"
      >
        <Picture src={cdnUrl(image.object_key)} alt={altOf(image)} className="aspect-video w-full object-cover" />
      </button>
      {image.can_delete && (
        <IconButton
          label="删除这张凭证"
          size="s"
          round
          ignoreDoubleClick
          disabled={busy}
          onClick={onDelete}
          className="absolute top-1.5 right-1.5 bg-black/65 text-white"
        >
          <CloseIcon />
        </IconButton>
      )}
      <p className="text-muted">
        {image.can_delete ? '我上传的' : '对方上传的'} · {localDate(image.created_at)}
      </p>
      {image.note && (
        <p title={image.note} className="truncate">
          {image.note}
        </p>
      )}
    </li>
  );
}

function Preview({ image, onClose }: { image: OrderEvidence; onClose: () => void }) {
  return (
    <DialogShell label="凭证大图" onClose={onClose} className="rounded-m bg-window">
      <div data-companion-photo-preview="true" className="relative min-h-20 min-w-20">
        <Picture
          src={cdnUrl(image.object_key)}
          alt={altOf(image)}
          loading="eager"
          className="max-h-[86vh] max-w-[86vw]"
        />
        <CloseButton
          label="关闭凭证大图"
          round
          autoFocus
          onClick={onClose}
          className="absolute top-3 right-3 bg-black/65 text-white"
        />
      </div>
    </DialogShell>
  );
}
