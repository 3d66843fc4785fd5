/*
 * Edits a companion's service profile: the games with their forms, the voice introduction and the
 * photos. Edits gather in local state and reach the server together when `save` runs, though a
 * photo file is uploaded as soon as it is chosen. Saving builds the record from the newest
 * `profile` and the drafts, sends it, updates the cached profile and then waits for `onSaved`. One
 * shared action covers photo uploads and saving, so `busy` disables the fields during either.
 */
import { useState } from 'react';
import { MessageLine } from '../../../kit/display/message-line.tsx';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import { isText, listOf } from '../../../kit/record.ts';
import { type CompanionProfile, saveCompanionProfile } from '../../../service/companion/companion.ts';
import { CompanionVoiceIntroField } from '../../onboarding/voice-intro/companion-voice-intro-field.tsx';
import type { VoiceIntro } from '../../onboarding/voice-intro/voice-intro-file.ts';
import { ActionButton, useAction } from '../../parts/action.tsx';
import { chooseGame, editForm, removeGame } from '../../parts/game-forms.ts';
import { updateCachedProfile } from '../coach-dashboard.ts';
import { Section } from '../workspace-parts.tsx';
import { CompanionGamePicker } from './companion-game-picker.tsx';
import { CompanionPhotoUploadField, MOST_PHOTOS, uploadCompanionPhoto } from './companion-photo-upload-field.tsx';
import { GameDraftFields } from './game-draft-fields.tsx';
import { addedDraft, draftsOf, editedProfile } from './profile-draft.ts';

interface CompanionProfileEditorProps {
  /** The current profile; the editor's state is initialised from it once. */
  profile: CompanionProfile;
  onSaved: () => Promise<void>;
}

export function CompanionProfileEditor({ profile, onSaved }: CompanionProfileEditorProps) {
  // Function initialisers run on the first render only, so a profile refetched later doesn't
  // overwrite unsaved edits.
  const [drafts, setDrafts] = useState(() => draftsOf(profile));
  const [photos, setPhotos] = useState(() => listOf(profile.photos).filter(isText));
  // Undefined until a new introduction is chosen. The field shows the profile's own until then,
  // and spreading undefined in `save` leaves the stored one untouched.
  const [voice, setVoice] = useState<VoiceIntro>();
  // Separate from `busy`: it holds back only the save button, so games and photos can still be
  // edited while the voice is uploading.
  const [voiceBusy, setVoiceBusy] = useState(false);
  const [saved, setSaved] = useState(false);
  const action = useAction();
  const { busy } = action;
  // Any other status disables saving and the voice field, while the games and photos can still be
  // edited.
  const approved = profile.status === 1;
  // Undefined if the edited name has no form, as with a profile without games; the fields are then
  // left out until a game is chosen.
  const draft = drafts.forms.get(drafts.edited);

  /** Every edit clears the last message. */
  function change<Value>(set: (value: Value) => void, value: Value): void {
    set(value);
    setSaved(false);
    action.setError('');
  }
  // Stable callbacks, so that typing in a game's fields doesn't re-render the games, voice or photos.
  const choose = useStable((game: string) => change(setDrafts, chooseGame(drafts, game, addedDraft(game))));
  const remove = useStable((game: string) => change(setDrafts, removeGame(drafts, game)));
  const changeVoice = useStable((next: VoiceIntro) => change(setVoice, next));
  // `toSpliced` returns a new array, which React needs in order to see a change.
  const removePhoto = useStable((index: number) => change(setPhotos, photos.toSpliced(index, 1)));
  const upload = useStable((file: File) =>
    action.run(async () => {
      setSaved(false);
      const key = await uploadCompanionPhoto(file);
      // Appends to the list as it is after the upload, not as it was when the file was chosen. The
      // cut to `MOST_PHOTOS` drops the new key if six are there already.
      setPhotos((keys) => [...keys, key].slice(0, MOST_PHOTOS));
    }),
  );
  const save = async () => {
    setSaved(false);
    // `profile` is the current prop and not the one the drafts began from, so fields that this
    // editor doesn't touch keep their latest values. An invalid game throws here, before anything
    // is sent.
    const edited = editedProfile(profile, drafts, { photos, ...voice });
    await saveCompanionProfile(edited);
    // The header may have changed the presence while the request ran.
    const { online, presence_state, ...accepted } = edited;
    // `online` and `presence_state` are left out, since the values sent may be older than those in
    // the cache by now.
    updateCachedProfile(accepted);
    await onSaved();
    // Comes last, so the success line appears only once `onSaved` has resolved.
    setSaved(true);
  };

  return (
    <Section title="服务资料" aside="点击游戏分别编辑服务资料，切换时会保留未保存的内容。个人照片或游戏截图最多6张。">
      <Section title="擅长游戏" card>
        <CompanionGamePicker
          games={drafts.games}
          active={drafts.edited}
          disabled={busy}
          onChoose={choose}
          onRemove={remove}
        />
        {draft && (
          <GameDraftFields
            key={draft.game}
            draft={draft}
            disabled={busy}
            onEdit={(edit) => change(setDrafts, editForm(drafts, edit))}
          />
        )}
      </Section>
      <Section title="语音介绍" aside="选填" card>
        <CompanionVoiceIntroField
          value={voice ?? profile}
          disabled={busy || !approved}
          onChange={changeVoice}
          onBusyChange={setVoiceBusy}
        />
      </Section>
      <Section title="照片上传" aside={`${photos.length}/${MOST_PHOTOS}`} card>
        <p className="-mt-2 text-hint text-faint">个人照片或游戏截图 · JPG、PNG、WebP，单张不超过10MB</p>
        <CompanionPhotoUploadField photos={photos} disabled={busy} onUpload={upload} onRemove={removePhoto} />
      </Section>
      <div className="sticky -bottom-5 mt-2 -mb-5 flex min-h-16 items-center justify-end gap-3 bg-page py-3 before:pointer-events-none before:absolute before:inset-x-0 before:bottom-full before:h-5 before:bg-linear-to-t before:from-page">
        <MessageLine className="grow">{action.error}</MessageLine>
        <MessageLine tone="success" className="grow">
          {saved && '所有游戏的服务资料已保存，新价格仅对新订单生效'}
        </MessageLine>
        <ActionButton look="primary" action={action} disabled={voiceBusy || !approved} onRun={save}>
          {voiceBusy ? '语音上传中…' : busy ? '处理中…' : '保存资料'}
        </ActionButton>
      </div>
    </Section>
  );
}
