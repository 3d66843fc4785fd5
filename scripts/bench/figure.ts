/** One measurement beside its aim: at most that much. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  aim: number;
}
