/*
 * Lets the user choose, hear, replace or remove a voice recording inside a larger form. The value
 * lives in the parent: a successful upload or a removal is handed over through `onChange`, and the
 * field renders whatever comes back. One upload action supplies the busy state and the error text,
 * which the player's playback errors share. While an upload runs, the chooser and the player are
 * locked and the parent is told that the field is busy.
 */
import { memo, useEffect, useEffectEvent, useState } from 'react';
import { UploadIcon } from '../../../kit/display/icons.ts';
import { MessageLine } from '../../../kit/display/message-line.tsx';
import { cdnUrl } from '../../../service/pictures/cdn-url.ts';
import { useAction } from '../../parts/action.tsx';
import { FileChooser } from '../../parts/file-chooser.tsx';
import { uploadVoiceIntro, VOICE_INTRO_ACCEPT, type VoiceIntro } from './voice-intro-file.ts';
import { VoiceIntroPlayer } from './voice-intro-player.tsx';

interface CompanionVoiceIntroFieldProps {
  value: VoiceIntro;
  disabled?: boolean;
  onChange: (voice: VoiceIntro) => void;
  /** Lets the parent form block submission during an upload. */
  onBusyChange: (busy: boolean) => void;
}

/** Uploads, plays and removes a voice introduction. Saving it is up to the form that holds the field. */
export const CompanionVoiceIntroField = memo(function CompanionVoiceIntroField({
  value,
  disabled,
  onChange,
  onBusyChange,
}: CompanionVoiceIntroFieldProps) {
  const upload = useAction();
  const [feedback, setFeedback] = useState('');
  // An effect event calls the latest `onBusyChange` without being a dependency, so a new callback
  // from the parent doesn't end and restart the busy report.
  const reportBusy = useEffectEvent(onBusyChange);
  useEffect(() => {
    if (!upload.busy) return;
    reportBusy(true);
    // The cleanup runs when the upload ends and also when the field unmounts during one, so the
    // parent isn't left blocked.
    return () => reportBusy(false);
  }, [upload.busy]);

  // The steps after `await` run just on success. If checking or uploading throws, `onChange` isn't
  // called and the previous recording stays in the form.
  const choose = (file: File) =>
    upload.run(async () => {
      setFeedback('');
      const voice = await uploadVoiceIntro(file);
      onChange(voice);
      setFeedback('语音已上传，提交资料后生效');
    });
  // Clears an older error first, so that it doesn't stand beside the success text. This changes
  // the form's value and sends no request itself.
  const remove = () => {
    upload.setError('');
    setFeedback('语音已移除，提交资料后生效');
    onChange({ voice_intro_key: '', voice_intro_duration: 0 });
  };

  // Also serves as the player's `key`: a replaced recording mounts a new player, with its
  // position, duration and playing state reset.
  const url = cdnUrl(value.voice_intro_key);
  const locked = disabled || upload.busy;
  return (
    <div aria-busy={upload.busy} className="grid grid-cols-1 gap-2.5">
      {url && (
        <VoiceIntroPlayer
          key={url}
          src={url}
          storedDuration={value.voice_intro_duration ?? 0}
          disabled={locked}
          onError={upload.setError}
          onRemove={remove}
        />
      )}
      <div className="flex items-center gap-3">
        <FileChooser
          label={url ? '替换语音介绍' : '上传语音介绍'}
          accept={VOICE_INTRO_ACCEPT}
          disabled={locked}
          onChoose={choose}
          className={`h-9 gap-1.5 bg-hover px-4 font-medium has-enabled:hover:brightness-112 ${url ? 'order-last' : ''}`}
        >
          <UploadIcon className="size-4.5" />
          {upload.busy ? '正在上传…' : url ? '替换语音' : '上传语音介绍'}
        </FileChooser>
        <p className="text-hint text-faint">
          选填 · 60秒以内、最大10MB
          <br />
          支持 MP3、M4A、OGG、WAV、WebM
        </p>
      </div>
      <MessageLine tone="info">{upload.busy && '正在检查并上传音频，请稍候…'}</MessageLine>
      <MessageLine reveal>{upload.error}</MessageLine>
      <MessageLine tone="success" reveal>
        {feedback}
      </MessageLine>
    </div>
  );
});
