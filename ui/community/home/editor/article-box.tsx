import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import { chooseFiles } from '../../../service/pictures/pick-image.ts';
import { EditorToolbar } from './editor-toolbar.tsx';
import { insertEditorUpload, type UploadKind } from './editor-upload.ts';
import { LinkDialog } from './link-dialog.tsx';
import { type CommunityEditorHandle, CommunityRichTextEditor, type ViewSettings } from './rich-text-editor.tsx';

interface ArticleBoxProps {
  value: string;
  onChange: (html: string) => void;
  view: ViewSettings;
  onView: (view: ViewSettings) => void;
  onPreview: () => void;
  /** Holds the running upload, which resolves to whether it succeeded. */
  uploadRef: RefObject<Promise<boolean> | undefined>;
  /** Receives an upload that ends while this box isn't shown. Returns false if the whole editor is closed. */
  onLateUpload: (markup: string) => boolean;
}

/** The editor for an article's body: toolbar, text and character counter. */
export function ArticleBox({ value, onChange, view, onView, onPreview, uploadRef, onLateUpload }: ArticleBoxProps) {
  const editor = useRef<CommunityEditorHandle>(null);
  const [uploading, setUploading] = useState(false);
  const [asksLink, setAsksLink] = useState(false);

  const exec = useStable((command: string, argument?: string) => editor.current?.exec(command, argument));
  const upload = useStable(async (kind: UploadKind) => {
    const [file] = await chooseFiles(kind === 'image' ? 'image/*' : '', false);
    if (!file) return;
    setUploading(true);
    uploadRef.current = insertEditorUpload(file, kind, (markup) => {
      if (!editor.current) return onLateUpload(markup);
      const focused = document.activeElement;
      editor.current.exec('insertHTML', markup);
      // What is being typed into the title, or into a dialog, must not go on in the article.
      if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
      return true;
    });
    await uploadRef.current;
    uploadRef.current = undefined;
    setUploading(false);
  });
  const link = (address?: string) => {
    // Close the dialog first, or its focus trap would keep the focus from the editor.
    flushSync(() => setAsksLink(false));
    if (address) exec('createLink', address);
  };

  return (
    <div className="rounded-s bg-window outline outline-line transition-[outline-color] has-[[contenteditable]:focus]:outline-2 has-[[contenteditable]:focus]:outline-accent">
      <EditorToolbar
        view={view}
        onView={onView}
        uploading={uploading}
        onCommand={exec}
        onUpload={upload}
        onLink={useStable(() => setAsksLink(true))}
        onPreview={useStable(onPreview)}
      />
      <CommunityRichTextEditor
        ref={editor}
        value={value}
        onChange={onChange}
        placeholder="欢迎来到 Zovo 内容中心，一起分享精彩内容吧！"
        view={view}
      />
      {asksLink && <LinkDialog onAnswer={link} />}
    </div>
  );
}
