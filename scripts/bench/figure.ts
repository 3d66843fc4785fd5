/** One measurement with its aim, which is an upper bound. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  /** None for a figure that is only shown beside another. */
  aim?: number;
}
