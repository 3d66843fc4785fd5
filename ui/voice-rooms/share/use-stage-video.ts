/*
 * Gives the staged video its title and its picture-in-picture and fullscreen controls. The video
 * is looked up inside `host`, since it is appended there outside React. `plays` must therefore
 * turn true only once the video is in place, because the effects don't search again until a
 * dependency changes.
 */
import { type RefObject, useEffect, useState } from 'react';
import { debug } from '../../kit/debug.ts';
import { disposables } from '../../kit/disposables.ts';

/**
 * Logs a failure and goes on, whether `request` throws or its promise rejects. `undefined` is
 * allowed for a missing host or fullscreen method.
 */
async function attempt(failure: string, request: () => Promise<unknown> | undefined): Promise<void> {
  try {
    await request();
  } catch (error) {
    debug(`[ScreenShareTile] ${failure}`, error);
  }
}

const leavePictureInPicture = () => attempt('退出 PiP 失败:', () => document.exitPictureInPicture());

/** Title, picture-in-picture and fullscreen of the video in `host`, while it `plays` on the stage. */
export function useStageVideo(host: RefObject<HTMLElement | null>, plays: boolean, title: string) {
  const [inPictureInPicture, setInPictureInPicture] = useState(false);

  useEffect(() => {
    const video = plays ? host.current?.querySelector('video') : null;
    if (!video) return;
    const owned = disposables();
    // Leaving the stage closes the floating window only if it shows this video; another element's
    // window stays open.
    owned.add(() => {
      if (document.pictureInPictureElement === video) void leavePictureInPicture();
      setInPictureInPicture(false);
    });
    owned.listen(video, 'enterpictureinpicture', () => setInPictureInPicture(true));
    owned.listen(video, 'leavepictureinpicture', () => setInPictureInPicture(false));
    // The events report only changes, so the present state is read once here.
    setInPictureInPicture(document.pictureInPictureElement === video);
    return owned.dispose;
  }, [host, plays]);

  useEffect(() => {
    const video = plays ? host.current?.querySelector('video') : null;
    if (!video) return;
    video.title = title;
    return () => {
      video.title = '';
    };
  }, [host, plays, title]);

  return {
    inPictureInPicture,
    togglePictureInPicture() {
      const video = host.current?.querySelector('video');
      if (!video) return;
      if (document.pictureInPictureElement === video) void leavePictureInPicture();
      else void attempt('进入 PiP 失败:', () => video.requestPictureInPicture());
    },
    toggleFullscreen() {
      // Leaves fullscreen whichever element holds it, not just this host.
      if (document.fullscreenElement) void attempt('退出全屏失败:', () => document.exitFullscreen());
      else void attempt('进入全屏失败:', () => host.current?.requestFullscreen?.());
    },
  };
}
