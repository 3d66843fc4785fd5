import { useEffect } from 'react';
import { desktop } from '../../service/desktop.ts';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { startVoiceOverlayFeed } from './voice-overlay-feed.ts';

/** Sends the voice members to the in-game overlay. Renders nothing. */
export function VoiceOverlayBridge() {
  const voice = useVoiceSource();
  useEffect(() => desktop.voiceOverlay && startVoiceOverlayFeed(voice, desktop.voiceOverlay), [voice]);
  return null;
}
