type Release = () => void;

/** Collects cleanup functions. Register each resource where it is opened; `dispose` releases them all. */
export interface Disposables {
  /** `owned.add(store.subscribe(draw));` Returns a function that releases this resource early. */
  add(release: Release): Release;
  /** `owned.listen(window, 'online', reconnect);` */
  listen<K extends keyof WindowEventMap>(
    target: Window,
    type: K,
    listener: (event: WindowEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): Release;
  listen<K extends keyof DocumentEventMap>(
    target: Document,
    type: K,
    listener: (event: DocumentEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): Release;
  listen<K extends keyof HTMLElementEventMap>(
    target: HTMLElement,
    type: K,
    listener: (event: HTMLElementEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): Release;
  listen(
    target: EventTarget,
    type: string,
    listener: (event: Event) => void,
    options?: AddEventListenerOptions,
  ): Release;
  /** `image.src = owned.objectUrl(file);` */
  objectUrl(content: Blob): string;
  /** Releases everything in reverse order. Anything added afterwards is released immediately. */
  dispose(): void;
  readonly disposed: boolean;
}

/** `useEffect(() => { const owned = disposables(); owned.listen(…); return owned.dispose; }, []);` */
export function disposables(): Disposables {
  const releases = new Set<Release>();
  let disposed = false;

  const add = (release: Release): Release => {
    const once = () => {
      if (releases.delete(once)) release();
    };
    if (disposed) release();
    else releases.add(once);
    return once;
  };

  return {
    add,
    listen(target: EventTarget, type: string, listener: (event: never) => void, options?: AddEventListenerOptions) {
      target.addEventListener(type, listener as EventListener, options);
      return add(() => target.removeEventListener(type, listener as EventListener, options));
    },
    objectUrl(content) {
      const url = URL.createObjectURL(content);
      add(() => URL.revokeObjectURL(url));
      return url;
    },
    dispose() {
      disposed = true;
      for (const release of [...releases].reverse()) {
        try {
          release();
        } catch (error) {
          // A cleanup that throws must not prevent the others.
          reportError(error);
        }
      }
    },
    get disposed() {
      return disposed;
    },
  };
}
