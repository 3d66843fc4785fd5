/** Counts card re-renders through the hook that React calls for its developer tools on every commit. */
export const countCardRedraws = (place: string) => `{
  const seen = new WeakMap();
  const visit = (fiber) => {
    for (; fiber; fiber = fiber.sibling) {
      if (fiber.type === 'article' && fiber.stateNode.closest('${place}')) {
        if (seen.get(fiber.stateNode) !== fiber.memoizedProps) globalThis.redraws += 1;
        seen.set(fiber.stateNode, fiber.memoizedProps);
      } else visit(fiber.child);
    }
  };
  globalThis.redraws = 0;
  globalThis.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot: (_, root) => visit(root.current),
  };
}`;
