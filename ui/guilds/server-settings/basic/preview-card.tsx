/*
 * Draws a card of the guild as it would look with the unsaved edits. It works from its props
 * alone: the name and description come straight from the form, while pictures and game name arrive
 * already resolved, because the form holds only files and an id.
 */
import { Picture } from '../../../kit/display/picture.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { DEFAULT_GUILD_AVATAR, DEFAULT_GUILD_COVER } from '../../../service/pictures/cdn-url.ts';
import type { ServerBasicForm } from './server-basic-form.ts';

interface PreviewCardProps {
  form: ServerBasicForm;
  /**
   * An address ready to display, for a newly picked file or the stored picture.
   */
  banner: string;
  icon: string;
  /**
   * Empty when no name is known, which hides the tag.
   */
  gameName: string;
  onlineCount: number;
}

/** A preview of the guild with the form's current values. */
export function PreviewCard({ form, banner, icon, gameName, onlineCount }: PreviewCardProps) {
  // The name has a fixed height and the description a minimum one, so the card doesn't jump when a
  // field is emptied.
  return (
    <figure className="sticky top-0 w-72 shrink-0 overflow-hidden rounded-m bg-raised">
      <Picture src={banner} fallback={DEFAULT_GUILD_COVER} className="h-36 w-full object-cover brightness-75" />
      <figcaption className="relative -mt-7 px-4 pb-4">
        <Picture
          src={icon}
          fallback={DEFAULT_GUILD_AVATAR}
          className="size-14 rounded-l bg-raised object-cover ring-4 ring-raised"
        />
        <p className="mt-2.5 h-5.5 truncate text-lead font-semibold">{form.name}</p>
        <p className="mt-1 line-clamp-3 min-h-10 text-note wrap-anywhere text-muted">{form.description}</p>
        <p className="mt-3 flex items-center gap-1.5 text-hint text-muted">
          <span className="size-2 rounded-full bg-success" />
          <span className="grow whitespace-nowrap">{onlineCount}人在线</span>
          {gameName && (
            <Tag tone="quiet" className="min-w-0 shrink">
              <span className="truncate">{gameName}</span>
            </Tag>
          )}
        </p>
      </figcaption>
    </figure>
  );
}
