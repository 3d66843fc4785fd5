/** What a companion offers in one game; prices in cents. */
export interface CompanionGameProfile {
  game: string;
  rank: string;
  description: string;
  /** Joined by commas. */
  service_type: string;
  price_hour: number;
  /** 0 without a price by the game. */
  price_game: number;
  availability: string;
  region: string;
}
