/** A game of the service's catalogue. */
export interface Game {
  id: number;
  name: string;
  slug?: string;
  icon_url?: string;
  /** The older field for `icon_url`. */
  icon?: string;
  cover_url?: string;
  /** The executables by which the running game is detected. */
  process_names?: string[] | null;
  min_players?: number;
  max_players?: number;
  sort_order?: number;
}
