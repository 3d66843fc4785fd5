import type { ReactNode } from 'react';

/** The label of a required field. */
export const Required = ({ children }: { children: ReactNode }) => (
  <>
    {children}
    <span className="ml-0.5 text-danger-text">*</span>
  </>
);
