/** A promotion of the service, shown in the team lobby's strip and on the home page. */
export interface Banner {
  id?: number | string;
  image_url?: string;
  tag?: string;
  tag_icon?: string;
  title?: string;
  description?: string;
  /** A `zovo://` link; takes precedence over the web link `link_url`. */
  zovo_url?: string;
  link_url?: string;
}
