/** One measurement with its aim, which is an upper bound. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** None for a figure that is only shown beside another. */
  aim?: number;
}

export const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;
