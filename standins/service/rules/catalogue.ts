// The configuration that operators set for all clients; scenarios change it while clients run.
export interface Advertisement {
  id: number;
  title: string;
  image_url: string;
  description?: string;
  action_text?: string;
  zovo_url?: string;
  link_url?: string;
}

interface AdSlot {
  display_mode: 'single' | 'carousel';
  carousel_interval_seconds: number;
  width: number;
  height: number;
  ads: Advertisement[];
}

interface Catalogue {
  revision: number;
  sections: Record<string, Record<string, unknown>>;
  flags: Record<string, boolean>;
  banners: (Advertisement & { tag: string; tag_icon: string })[];
  slots: Record<string, AdSlot>;
  /** When off, every advertisement slot is empty. */
  advertising: boolean;
  releaseNotes: { id: number; version: string; release_date: string; content: string }[];
}

export const emptyCatalogue = (): Catalogue => ({
  revision: 1,
  sections: {},
  flags: {},
  banners: [],
  slots: {},
  advertising: false,
  releaseNotes: [],
});
