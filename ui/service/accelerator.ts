/** The accelerator's records at the web service. */

export interface AcceleratorGameEntry {
  game_id?: number;
  name?: string;
  game_name?: string;
  game_en?: string;
  steam_appid?: unknown;
  acc_cover_url?: string;
  cover_url?: string;
  icon_url?: string;
}

/** A region of a game. */
export interface AcceleratorServer {
  id: number;
  game_name: string;
  game_en: string;
  server_name: string;
}

export interface AcceleratorRemain {
  is_member?: boolean;
  /** -1 means unlimited. */
  remain_seconds?: number;
  quota_remain_seconds?: number;
  current_session?: string;
  current_game?: string;
  current_server_id?: number;
  current_start_time?: string;
}

export interface AcceleratorStartGrant {
  /** The credential for the acceleration library. */
  token?: string;
  session_id?: string;
}
