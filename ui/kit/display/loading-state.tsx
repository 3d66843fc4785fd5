import { classes } from '../classes.ts';
import { EmptyState } from './empty-state.tsx';
import { Spinner } from './spinner.tsx';

interface LoadingProps {
  children?: string;
  className?: string;
}

/** For a loading view without a skeleton: `<LoadingState className="grow">正在读取订单…</LoadingState>` */
export function LoadingState({ children = '加载中...', className = 'py-20' }: LoadingProps) {
  return <EmptyState icon={<Spinner label={children} />} title={children} className={className} />;
}

/** Below a list while its next page loads, or in a place too small for `LoadingState`. */
export function LoadingLine({ children = '加载中...', className }: LoadingProps) {
  return <p className={classes('py-3 text-center text-hint text-faint', className)}>{children}</p>;
}
