/*
 * Finds elements by their visible names, sends them mouse events and waits for the screen to
 * react, all from within the page. Each lookup polls the uppermost layer, or the document if no
 * layer is open, until a match turns up or the patience runs out. Aiming also records which layers
 * are open, so that a later wait can tell a new dialog from an old one. A wrapped fetch counts
 * open requests, which tells when the screen is at rest.
 */
import type { Gesture, Target } from './stop.ts';

export type PageGuide = ReturnType<typeof pageGuide>;

/**
 * The tour's half inside the page: it finds, presses and waits in a few milliseconds, and holds on to no element.
 * It is sent to the page as text, so it can use nothing outside itself.
 */
export function pageGuide() {
  const PATIENCE_MS = 15_000;
  const LAYERS = '[role=dialog], [role=alertdialog], [role=menu]';
  const CONTROLS = 'button, a, label, input, textarea, [role=tab], [role=button], [role^=menuitem]';
  const LOADING = '[role=status][aria-label^=加载], [aria-busy=true], .animate-shimmer';

  const CLOSERS = ['取消', '关闭', '关闭弹窗', '关闭设置'];

  let requests = 0;
  const send = window.fetch;
  window.fetch = (...request) => {
    requests += 1;
    // Uses finally so that a failed request is also counted down; otherwise rest() could never
    // succeed again.
    return send(...request).finally(() => {
      requests -= 1;
    });
  };

  const pause = () => new Promise((resolve) => setTimeout(resolve, 1));
  const isPresent = (element: Element) =>
    !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true });
  const layers = () => [...document.querySelectorAll(LAYERS)].filter(isPresent);

  // Looks at least once a millisecond or so and returns the first truthy result, so `look` must
  // return something falsy while there is nothing yet.
  async function until<T>(what: string, look: () => T | undefined | false): Promise<T> {
    const deadline = performance.now() + PATIENCE_MS;
    while (performance.now() < deadline) {
      const found = look();
      if (found) return found;
      await pause();
    }
    throw new Error(`Waited in vain for ${what}`);
  }

  // Takes just the element's own text nodes. In a button that wraps a span, the span has the name
  // and the button doesn't; find() then recognizes the span as part of a control.
  function namesOf(element: Element): (string | null)[] {
    let text = '';
    for (let node = element.firstChild; node; node = node.nextSibling) if (node instanceof Text) text += node.data;
    return [text.trim(), ...['aria-label', 'title', 'placeholder'].map((name) => element.getAttribute(name))];
  }

  /** A control before a plain text of the same name. */
  function find(target: Target): Promise<Element> {
    // A RegExp is an object too, so the check for `in` tells it from a target with a selector.
    const { name, in: within = '' } = typeof target === 'object' && 'in' in target ? target : { name: target };
    const isName = (text: string | null) => text && (typeof name === 'string' ? text === name : name.test(text));
    return until(String(name), () => {
      // For `nav` the selector is `nav, nav *`: the place itself may match as well as what is
      // inside it. The last layer in the document counts as the uppermost.
      const found = [...(layers().at(-1) ?? document).querySelectorAll(within ? `${within}, ${within} *` : '*')].filter(
        (element) => namesOf(element).some(isName) && isPresent(element) && !element.closest(':disabled'),
      );
      return found.find((element) => element.closest(CONTROLS)) ?? found[0];
    });
  }

  let known = new WeakSet<Element>();
  const rememberLayers = () => {
    known = new WeakSet(layers());
  };

  return {
    /** The element for the next gesture; a layer that shows after it counts as new. */
    async aim(target: Target) {
      const element = await find(target);
      // Recorded after the search, so a layer that appeared while waiting for the element isn't
      // taken for the gesture's result.
      rememberLayers();
      return element;
    },
    async sees(target: Target) {
      await find(target);
      await this.rest();
    },
    async press(target: Target, gesture: Gesture) {
      const element = await this.aim(target);
      const { x, y } = element.getBoundingClientRect();
      const button = gesture === 'rightClick' ? 2 : 0;
      const last = { click: ['click'], rightClick: ['contextmenu'], doubleClick: ['click', 'click', 'dblclick'] }[
        gesture
      ];
      // A PointerEvent is also a MouseEvent, so one class serves handlers of both kinds.
      for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', ...last]) {
        const at = { clientX: x, clientY: y, pointerType: 'mouse', isPrimary: true, detail: 1 };
        element.dispatchEvent(new PointerEvent(type, { ...at, button, bubbles: true, cancelable: true }));
      }
    },
    async newLayer() {
      await until('a dialog or menu', () => layers().some((layer) => !known.has(layer)));
    },
    countLayers: () => layers().length,
    async dismiss() {
      const top = layers().at(-1);
      if (!top) throw new Error('No dialog or menu is open');
      const key = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
      const closer = [...top.querySelectorAll('button')].find((button) =>
        CLOSERS.includes(button.ariaLabel ?? button.textContent),
      );
      if (closer) closer.click();
      else (document.activeElement ?? top).dispatchEvent(key);
      await until('the layer to close', () => !top.isConnected || !isPresent(top));
    },
    /** Until every request is answered and nothing shows as loading. */
    async rest() {
      let calm = 0;
      await until('the screen to load', () => {
        // Needs two calm looks in a row: a request or loading sign in between sets the count back
        // to 0. This bridges the moment between an answer and what it triggers.
        calm = requests === 0 && ![...document.querySelectorAll(LOADING)].some(isPresent) ? calm + 1 : 0;
        return calm > 1;
      });
    },
  };
}
