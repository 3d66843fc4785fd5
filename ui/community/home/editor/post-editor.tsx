import { useEffect, useRef, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { CloseButton } from '../../../kit/controls/close-button.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { Radio } from '../../../kit/controls/radio.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { DialogShell } from '../../../kit/layers/dialog-shell.tsx';
import { useUser } from '../../../service/session/current-user.ts';
import { removeStored } from '../../../service/storage.ts';
import { toast } from '../../../service/window/toast-store.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { communityCommentsKey } from '../detail/discussion.ts';
import { CommunityPostDetail } from '../detail/post-detail.tsx';
import { FULL_WINDOW } from '../full-window.ts';
import type { CommunityPost } from '../post.ts';
import { ChangedElsewhere } from '../post-queries.ts';
import { ArticleBox } from './article-box.tsx';
import {
  publishProblem,
  toDraftPost,
  toPreviewPost,
  toPublishedPost,
  withAddition,
  withOtherType,
  withWrittenContent,
} from './draft.ts';
import { type DraftFields, EditorSection, PublishSettings, WebFields } from './editor-sections.tsx';
import { DEFAULT_VIEW, type ViewSettings } from './rich-text-editor.tsx';
import { useDraft } from './use-draft.ts';

interface CommunityPostEditorProps {
  open: boolean;
  guildId: string;
  editingItem?: CommunityPost;
  /** Saves a draft or publishes, depending on the post's status, and returns the saved post. See `savePost`. */
  onSave: (post: CommunityPost, known: CommunityPost[]) => Promise<CommunityPost>;
  onClose: () => void;
}

/** The view settings persist across openings; the form and its pending work are reset at each. */
export function CommunityPostEditor({ open, ...editor }: CommunityPostEditorProps) {
  const [view, setView] = useState(DEFAULT_VIEW);
  return (
    open && <EditorForm key={`${editor.guildId}:${editor.editingItem?.id}`} {...editor} view={view} onView={setView} />
  );
}

interface EditorFormProps extends Omit<CommunityPostEditorProps, 'open'> {
  view: ViewSettings;
  onView: (view: ViewSettings) => void;
}

const COLUMN = 'mx-auto w-full max-w-240 px-6';

function EditorForm({ guildId, editingItem, onSave, onClose, view, onView }: EditorFormProps) {
  const { data: user } = useUser();
  /** Set for a new post once it has been saved. */
  const [edited, setEdited] = useState(editingItem);
  const { draft, latest, onChange, setSaved, unsaved, restore } = useDraft(guildId, editingItem);
  /** See `savePost`. */
  const known = useRef(editingItem ? [editingItem] : []);
  const [preview, setPreview] = useState<CommunityPost>();
  // One save at a time: saving and publishing a new post concurrently would create it twice.
  const [saving, setSaving] = useState<'draft' | 'publish'>();
  const form = useRef<HTMLDivElement>(null);
  const upload = useRef<Promise<boolean>>(undefined);
  const record = (from = latest.current) => toDraftPost(from, edited, user);

  const save = async (kind: 'draft' | 'publish', post: CommunityPost, done: string, failed: string) => {
    setSaving(kind);
    const sent = latest.current;
    await withToast({ failed }, async () => {
      const saved = await onSave(post, known.current).catch((failure) => {
        // The user has been told, and may replace the other moderator's text. After any other failure the service may
        // hold this version too.
        known.current = failure instanceof ChangedElsewhere ? [] : [...known.current, post];
        throw failure;
      });
      // The title and settings as this form holds them: `saved` may have another moderator's, which must stay.
      known.current = [{ ...post, content: saved.content }];
      setSaved(sent, saved.id);
      toast('success', done);
      // The editor may have been closed and opened for another post meanwhile.
      if (!form.current) return;
      // Text typed during the save, and a file that is still being uploaded, aren't saved yet.
      if (latest.current === sent && !upload.current) onClose();
      else setEdited(saved);
    });
    setSaving(undefined);
  };
  const saveCommunityPostDraft = () =>
    save('draft', record(withWrittenContent(latest.current)), '草稿已保存到云端', '保存草稿失败');
  const publishCommunityPost = async () => {
    const problem = publishProblem(draft);
    if (problem) return toast('error', problem);
    setSaving('publish');
    // Wait for a running upload, or the article would be published without the file.
    if ((await upload.current) === false && form.current) return setSaving(undefined);
    const failed = edited ? '保存文章失败' : '发布文章失败';
    return save('publish', toPublishedPost(record()), '内容已发布到社区主页', failed);
  };

  const heading = edited ? '内容编辑' : '内容发布';
  return (
    <DialogShell label={heading} onClose={onClose} className={FULL_WINDOW}>
      <header className="shrink-0 border-b border-line pr-2 [app-region:drag]">
        <div className={`${COLUMN} flex h-15 items-center gap-2.5`}>
          <h2 className="text-title font-semibold">{heading}</h2>
          <Tag>社区主页</Tag>
          {unsaved && (
            <Button size="s" onClick={restore} className="[app-region:no-drag]">
              恢复未保存的内容
            </Button>
          )}
          <CloseButton label="关闭内容发布" onClick={onClose} className="-mr-2 ml-auto [app-region:no-drag]" />
        </div>
      </header>

      {/* The scroll padding keeps the caret clear of the toolbar, which stays at the top. */}
      <div ref={form} className="min-h-0 grow scroll-pt-14 scroll-pb-4 overflow-y-scroll">
        <div className={`${COLUMN} grid grid-cols-1 gap-7 py-6`}>
          <TypeChoice draft={draft} onChange={onChange} />
          {draft.type === 'web' ? (
            <WebFields draft={draft} onChange={onChange} />
          ) : (
            <EditorSection title="内容编辑">
              <Field
                aria-label="标题"
                placeholder="请输入标题"
                maxLength={80}
                value={draft.title}
                onChange={(title) => onChange({ title })}
              />
              <ArticleBox
                value={draft.content}
                onChange={(content) => onChange({ content })}
                view={view}
                onView={onView}
                onPreview={() => setPreview(toPreviewPost(record()))}
                uploadRef={upload}
                onLateUpload={(markup) => {
                  if (form.current) onChange(withAddition(latest.current, markup));
                  return form.current !== null;
                }}
              />
            </EditorSection>
          )}
          <PublishSettings draft={draft} onChange={onChange} />
        </div>
      </div>

      <footer className="shrink-0 border-t border-line pr-2">
        <div className={`${COLUMN} flex h-17 items-center justify-end gap-2.5`}>
          <Button look="ghost" onClick={onClose}>
            取消
          </Button>
          <Button disabled={saving === 'publish'} onClick={saveCommunityPostDraft}>
            {saving === 'draft' ? '保存中...' : '存草稿'}
          </Button>
          <Button look="primary" disabled={saving === 'draft'} onClick={publishCommunityPost}>
            {edited ? '保存修改' : '发布内容'}
          </Button>
        </div>
      </footer>
      {preview && <Preview post={preview} guildId={`preview:${guildId}`} onClose={() => setPreview(undefined)} />}
    </DialogShell>
  );
}

function TypeChoice({ draft, onChange }: DraftFields) {
  const { type } = draft;
  const change = () => onChange(withOtherType(draft));
  return (
    <EditorSection title="发布类型" hint={type === 'web' ? '嵌入网页内容，高效发布活动' : '轻松创造，随时分享精彩内容'}>
      <div className="flex gap-8">
        <Radio name="post-type" checked={type === 'text'} onSelect={change}>
          文本内容
        </Radio>
        <Radio name="post-type" checked={type === 'web'} onSelect={change}>
          网页图
        </Radio>
      </div>
    </EditorSection>
  );
}

function Preview({ post, guildId, onClose }: { post: CommunityPost; guildId: string; onClose: () => void }) {
  useEffect(() => () => removeStored(communityCommentsKey(guildId, post.id)), [guildId, post.id]);
  return <CommunityPostDetail item={post} guildId={guildId} onClose={onClose} />;
}
