/*
 * Answers a page's request for the things it can share, with Electron's image objects turned into
 * data URLs.
 */
import { desktopCapturer, type NativeImage } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { ScreenShareSource } from '../../../bridge/payloads.ts';
import { answer, MAIN_ONLY } from '../ipc.ts';

/** The screens and windows that can be shared. */
export function registerScreenSources(): void {
  answer(IpcChannels.screenShare.LIST_SOURCES, listSources, MAIN_ONLY);
}

/**
 * The kind is read from the start of the ID, so `screen:0:0` is a screen and anything else a
 * window. `icon` and `display_id` are left out when they are empty, so the page must treat both as
 * optional.
 */
async function listSources(): Promise<ScreenShareSource[]> {
  const sources = await desktopCapturer.getSources({
    types: ['window', 'screen'],
    thumbnailSize: { width: 320, height: 180 },
    fetchWindowIcons: true,
  });
  return sources.map(({ id, name, thumbnail, appIcon, display_id }) => ({
    id,
    name,
    type: id.startsWith('screen:') ? 'screen' : 'window',
    thumbnail: thumbnail.toDataURL(),
    // Screens have no icon, despite the types.
    ...((appIcon as NativeImage | null)?.isEmpty() === false && { icon: appIcon.toDataURL() }),
    ...(display_id && { display_id }),
  }));
}
