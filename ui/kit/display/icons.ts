/*
 * Turns SVG path data into icon components by passing one string per icon to `icon`, which by
 * default strokes it unfilled, 1.7 units wide with round ends. Within a string, each `M` or `m`
 * starts a new part. As nothing is filled, a shape can't hide what lies behind it, so covered
 * lines have to be left out of the path. A dot is a line of length .01, whose round ends make it
 * as wide as the stroke. Outlines shared by several icons are repeated in each string, so a change
 * to one must be copied to its relatives.
 */
import { icon } from './icon.tsx';

// Single-stroke icons on a 24 px grid. Each is its own export, so that unused ones are tree-shaken.

export const AlertIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 7v6M12 16.5v.01');
export const ArrowLeftIcon = icon('M19 12H5M11 6l-6 6 6 6');
export const ArrowRightIcon = icon('M5 12h14M13 6l6 6-6 6');
export const BackpackIcon = icon('M6 20.5V11a6 6 0 0 1 12 0v9.5zM9 5.8V5a3 3 0 0 1 6 0v.8M6 15h12M12 15v2M10 10.5h4');
/**
 * Two half arcs of radius 9 make the ring around (12, 12). The bar's ends lie 6.3 units from the
 * centre on both axes, about 8.9 away, so they meet the ring.
 */
export const BanIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM5.7 5.7l12.6 12.6');
export const BellIcon = icon('M6 16.5V11a6 6 0 0 1 12 0v5.5l1.5 1.5h-15zM10 21h4');
/**
 * The bell's outline is broken where the slash from (4, 4) to (20, 20) passes: the bottom edge
 * stops at x = 15 and the right side at y = 14.5, short of their corner at (18, 18).
 */
export const BellOffIcon = icon('M6 9.8V16.5L4.5 18H15M8.4 6.2A6 6 0 0 1 18 11v3.5M10 21h4M4 4l16 16');
/**
 * Two closed bowls share the line at y = 12, the lower one a unit wider.
 */
export const BoldIcon = icon('M7 5h6a3.5 3.5 0 0 1 0 7H7zM7 12h7a3.5 3.5 0 0 1 0 7H7z');
export const BoltIcon = icon('M13 3 5 14h6l-1 7 8-11h-6z');
/**
 * The box spans 4 to 20 across and 5 to 20 down; the two short strokes from y = 3 to 7 straddle
 * its top edge.
 */
export const CalendarIcon = icon(
  'M6 5h12a2 2 0 0 1 2 2v11a2 2 0 0 1 -2 2h-12a2 2 0 0 1 -2 -2v-11a2 2 0 0 1 2 -2zM4 10h16M8.5 3v4M15.5 3v4',
);
/**
 * The lens begins and ends at x = 15.5, the body's right edge, so the two parts touch.
 */
export const CameraIcon = icon(
  'M5 6h8.5a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-8.5a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2zM15.5 11 21 7.5v9L15.5 13',
);
export const ChatIcon = icon('M4 5h16v11H9l-5 4z');
/**
 * The rear bubble is an open line that stops at (10, 16), the front bubble's lower edge, so that
 * it seems to pass behind it.
 */
export const ChatsIcon = icon('M3 4h13v9H8l-5 3.5zM19 8h2v12l-4-3.5h-7V16');
export const CheckIcon = icon('M5 12.5l4.5 4.5L19 7.5');
export const CheckCircleIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM8 12l3 3 5-6');
export const ChevronDownIcon = icon('M6 9l6 6 6-6');
export const ChevronLeftIcon = icon('M15 6l-6 6 6 6');
export const ChevronRightIcon = icon('M9 6l6 6-6 6');
export const ChevronUpIcon = icon('M6 15l6-6 6 6');
export const ClockIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 7v5.5l3.5 2');
export const CloseIcon = icon('M6 6l12 12M18 6 6 18');
export const CodeIcon = icon('M8 7l-5 5 5 5M16 7l5 5-5 5');
export const CodeBlockIcon = icon(
  'M5 4h14a1 1 0 0 1 1 1v14a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V5a1 1 0 0 1 1-1M10 9l-3 3 3 3M14 9l3 3-3 3',
);
/**
 * The same diagonal as in `ExpandIcon`, with the arrow corners at its inner ends, (14, 10) and
 * (10, 14), instead of its outer ones.
 */
export const CollapseIcon = icon('M18 10h-4V6M6 14h4v4M14 10l5-5M10 14l-5 5');
export const CompassIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM15.5 8.5l-2 5-5 2 2-5z');
/**
 * The rear sheet is an open line from (16, 8) to (8, 16), both on the edges of the front sheet,
 * which covers the rest.
 */
export const CopyIcon = icon(
  'M10 8h8a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-8a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2zM16 8V6a2 2 0 0 0-2-2H6a2 2 0 0 0-2 2v8a2 2 0 0 0 2 2h2',
);
export const CrownIcon = icon('M4 17.5 3 7.5l5 4 4-6.5 4 6.5 5-4-1 10zM4 20.5h16');
export const DividerIcon = icon('M4 12h16M8 6h8M8 18h8');
export const DownloadIcon = icon('M12 4v11M7 10.5l5 5 5-5M4 20h16');
/**
 * Six rings of radius .35 in columns 9 and 15 and rows 6, 12 and 18. The stroke closes their
 * holes, which gives dots 2.4 units wide: .7 plus 1.7.
 */
export const DragIcon = icon(
  'M9 5.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7zM15 5.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7zM9 11.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7zM15 11.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7zM9 17.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7zM15 17.65a.35 .35 0 1 0 0 .7 .35 .35 0 0 0 0-.7z',
);
export const EditIcon = icon('M4 20l1-4.5L16 4.5l3.5 3.5L8.5 19zM13.5 7l3.5 3.5');
export const ExitIcon = icon('M13 4H6a1 1 0 0 0-1 1v14a1 1 0 0 0 1 1h7M10 12h10.5M17 8.5l3.5 3.5-3.5 3.5');
export const ExpandIcon = icon('M14 5h5v5M10 19H5v-5M19 5l-6 6M5 19l6-6');
/**
 * The frame is left open at the top right, between (10, 6) and (18, 14), for the arrow to leave
 * through.
 */
export const ExternalIcon = icon(
  'M14 4h6v6M20 4l-9 9M18 14v4.5a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 4 18.5v-11A1.5 1.5 0 0 1 5.5 6H10',
);
export const EyeIcon = icon(
  'M2.5 12C5 7.5 8.2 5.5 12 5.5s7 2 9.5 6.5c-2.5 4.5-5.7 6.5-9.5 6.5s-7-2-9.5-6.5zM12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6z',
);
export const EyeOffIcon = icon(
  'M9.5 5.9a9.3 9.3 0 0 1 2.5-.4c3.8 0 7 2 9.5 6.5a15 15 0 0 1-2.6 3.4M15.8 17.6a8.8 8.8 0 0 1-3.8.9c-3.8 0-7-2-9.5-6.5a14 14 0 0 1 4-4.5M10 10a3 3 0 0 0 4 4M4 4l16 16',
);
/**
 * The fold runs from (14, 3) by (14, 8) to (19, 8), the two ends of the outline's cut corner.
 */
export const FileIcon = icon('M6 3h8l5 5v12a1 1 0 0 1-1 1H6a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM14 3v5h5');
export const FilterIcon = icon('M4 5h16l-6.5 8v6l-3-1.5V13z');
export const FireIcon = icon('M12 3c1 4 6 6 6 11a6 6 0 0 1-12 0c0-2 1-3 2-4 0 2 1 3 2 3 1-4-1-6 2-10z');
export const FlagIcon = icon('M5 21V4M5 5c5-2.5 8 2.5 14 0v9c-6 2.5-9-2.5-14 0');
export const FolderIcon = icon(
  'M3 6.5A1.5 1.5 0 0 1 4.5 5H9l2 2.5h8.5A1.5 1.5 0 0 1 21 9v8.5a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 17.5z',
);
export const FriendsIcon = icon(
  'M8 6a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM16 6a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM3 19a5 5 0 0 1 9-3 5 5 0 0 1 9 3',
);
export const GamepadIcon = icon(
  'M7.5 7h9A5 5 0 0 1 21.3 11l.7 4.5a2.5 2.5 0 0 1-4.5 1.8L16 15.5H8l-1.5 1.8A2.5 2.5 0 0 1 2 15.5L2.7 11a5 5 0 0 1 4.8-4zM8 9.5v3M6.5 11h3M15 12.5v.01M17.5 10v.01',
);
/**
 * Eight teeth of four points each, around a hole of radius 2.8. Each point has an opposite at 24
 * minus its coordinates, such as (10.2, 5.3) and (13.8, 18.7); move both to keep the gear centred.
 */
export const GearIcon = icon(
  'M10.2 5.3L10.4 2.9L13.6 2.9L13.8 5.3L15.5 6L17.3 4.5L19.5 6.7L18 8.5L18.7 10.2L21.1 10.4L21.1 13.6L18.7 13.8L18 15.5L19.5 17.3L17.3 19.5L15.5 18L13.8 18.7L13.6 21.1L10.4 21.1L10.2 18.7L8.5 18L6.7 19.5L4.5 17.3L6 15.5L5.3 13.8L2.9 13.6L2.9 10.4L5.3 10.2L6 8.5L4.5 6.7L6.7 4.5L8.5 6zM12 9.2a2.8 2.8 0 1 0 0 5.6 2.8 2.8 0 0 0 0-5.6z',
);
export const GiftIcon = icon(
  'M4 12h16v8.5H4zM3 7.5h18V12H3zM12 7.5v13M12 7.5C9 7.5 7.5 6.5 7.5 5a1.8 1.8 0 0 1 1.8-1.8C11 3.2 12 5 12 7.5zM12 7.5c3 0 4.5-1 4.5-2.5a1.8 1.8 0 0 0-1.8-1.8C13 3.2 12 5 12 7.5z',
);
export const GlobeIcon = icon(
  'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM3 12h18M12 3c2.5 2.5 3.8 5.5 3.8 9s-1.3 6.5-3.8 9c-2.5-2.5-3.8-5.5-3.8-9s1.3-6.5 3.8-9z',
);
/**
 * Four tiles from 4 to 10.5 and from 13.5 to 20 on both axes. The gap of 3 units is 1.3 once the
 * strokes are drawn.
 */
export const GridIcon = icon(
  'M5 4h4.5a1 1 0 0 1 1 1v4.5a1 1 0 0 1 -1 1h-4.5a1 1 0 0 1 -1 -1v-4.5a1 1 0 0 1 1 -1zM14.5 4h4.5a1 1 0 0 1 1 1v4.5a1 1 0 0 1 -1 1h-4.5a1 1 0 0 1 -1 -1v-4.5a1 1 0 0 1 1 -1zM5 13.5h4.5a1 1 0 0 1 1 1v4.5a1 1 0 0 1 -1 1h-4.5a1 1 0 0 1 -1 -1v-4.5a1 1 0 0 1 1 -1zM14.5 13.5h4.5a1 1 0 0 1 1 1v4.5a1 1 0 0 1 -1 1h-4.5a1 1 0 0 1 -1 -1v-4.5a1 1 0 0 1 1 -1z',
);
export const HangUpIcon = icon('M4 14c5-5 11-5 16 0l-2 3-4-2v-3h-4v3l-4 2z');
/**
 * A second pair of numbers after `M` is a line: `M10 4 8 20` draws from (10, 4) to (8, 20).
 */
export const HashIcon = icon('M5 9h15M4 15h15M10 4 8 20M16 4l-2 16');
export const HeadingIcon = icon('M6 5v14M18 5v14M6 12h12');
export const HeadphonesIcon = icon('M4 14v-2a8 8 0 0 1 16 0v2M4 14h4v6H6a2 2 0 0 1-2-2zM20 14h-4v6h2a2 2 0 0 0 2-2z');
export const HeadphonesOffIcon = icon(
  'M4 14v-2a8 8 0 0 1 1.7-4.9M8.6 4.8A8 8 0 0 1 20 12v3.5M4 14h4v6H6a2 2 0 0 1-2-2zM16 16v4h2a2 2 0 0 0 1.5-.7M4 4l16 16',
);
export const HeartIcon = icon('M12 20S4 15 4 9a4 4 0 0 1 8-1 4 4 0 0 1 8 1c0 6-8 11-8 11z');
export const HomeIcon = icon('M4 11l8-7 8 7M6 9.5V20h12V9.5M10 20v-5.5h4V20');
export const ImageIcon = icon(
  'M5 4h14a2 2 0 0 1 2 2v12a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-12a2 2 0 0 1 2 -2zM3 17l5-5 4 4 3-3 6 5M15.5 7.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3z',
);
export const InboxIcon = icon('M4 13h4l2 3h4l2-3h4M4 13l3-8h10l3 8v6H4z');
export const InfoIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 11v6M12 7.5v.01');
export const InviteIcon = icon(
  'M5 5h14a2 2 0 0 1 2 2v10a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-10a2 2 0 0 1 2 -2zM3.5 7l8.5 6.5L20.5 7',
);
export const ItalicIcon = icon('M10 5h8M6 19h8M14 5l-4 14');
/**
 * The second half is the first one turned half round about (12, 12), so (10, 14) becomes (14, 10).
 */
export const LinkIcon = icon(
  'M10 14a4 4 0 0 0 5.7 0l3.1-3.1a4 4 0 0 0-5.7-5.7L11.5 6.8M14 10a4 4 0 0 0-5.7 0l-3.1 3.1a4 4 0 0 0 5.7 5.7l1.6-1.6',
);
export const ListIcon = icon(
  'M9 6h11M9 12h11M9 18h11M4.5 5.7a.3 .3 0 1 0 0 .6 .3 .3 0 0 0 0-.6zM4.5 11.7a.3 .3 0 1 0 0 .6 .3 .3 0 0 0 0-.6zM4.5 17.7a.3 .3 0 1 0 0 .6 .3 .3 0 0 0 0-.6z',
);
export const LocationIcon = icon(
  'M12 21s-6.5-6-6.5-11a6.5 6.5 0 0 1 13 0c0 5-6.5 11-6.5 11zM12 7.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5z',
);
export const LockIcon = icon(
  'M7 10.5h10a2 2 0 0 1 2 2v6a2 2 0 0 1 -2 2h-10a2 2 0 0 1 -2 -2v-6a2 2 0 0 1 2 -2zM8 10.5V8a4 4 0 0 1 8 0v2.5M12 14.5v2',
);
export const MaximizeIcon = icon('M7 6h10a1 1 0 0 1 1 1v10a1 1 0 0 1 -1 1h-10a1 1 0 0 1 -1 -1v-10a1 1 0 0 1 1 -1z');
export const MegaphoneIcon = icon('M4 10v4h3l10 5V5L7 10zM7.5 14l1.5 6h2.5l-1.3-4.7M20 10v4');
/**
 * The `h0` parts are flat edges of no length: with a corner radius of 3 on a capsule 6 wide, the
 * arcs meet directly. The holder's arc bottoms out at y = 18, where the stem starts.
 */
export const MicIcon = icon(
  'M12 3h0a3 3 0 0 1 3 3v5a3 3 0 0 1 -3 3h0a3 3 0 0 1 -3 -3v-5a3 3 0 0 1 3 -3zM5 11a7 7 0 0 0 14 0M12 18v3',
);
export const MicOffIcon = icon(
  'M9 9v2a3 3 0 0 0 4.4 2.6M15 10V6a3 3 0 0 0-5.6-1.5M5 11a7 7 0 0 0 10.7 6M18.3 14a7 7 0 0 0 .7-3M12 18v3M4 4l16 16',
);
export const MinimizeIcon = icon('M5 12h14');
/**
 * Two units shorter than the line of `MinimizeIcon`: 6 to 18 instead of 5 to 19.
 */
export const MinusIcon = icon('M6 12h12');
export const MonitorIcon = icon(
  'M5 4h14a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2zM12 16v4M8 20h8',
);
export const MoreIcon = icon(
  'M5.5 11.5a.5 .5 0 1 0 0 1 .5 .5 0 0 0 0-1zM12 11.5a.5 .5 0 1 0 0 1 .5 .5 0 0 0 0-1zM18.5 11.5a.5 .5 0 1 0 0 1 .5 .5 0 0 0 0-1z',
);
/**
 * Each note head has radius 2.5 and its centre 2.5 left of its stem, so its right edge touches the
 * stem at x = 9 or 20.
 */
export const MusicIcon = icon(
  'M9 18V6l11-2v12M6.5 15.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5zM17.5 13.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5z',
);
export const OrderIcon = icon('M6 3h12v18l-3-2-3 2-3-2-3 2zM9.5 8h5M9.5 12h5');
export const PaletteIcon = icon(
  'M12 3a9 9 0 1 0 0 18c1.5 0 2-1 1.6-2.2-.5-1.5.4-2.8 2-2.8H18a3 3 0 0 0 3-3c0-5.5-4-10-9-10zM7.5 12v.01M9.5 8v.01M14.5 8v.01',
);
export const PauseIcon = icon('M8 5v14M16 5v14');
export const PhoneIcon = icon(
  'M6 4h3l1.5 4.5L8 10.2a12 12 0 0 0 5.8 5.8l1.7-2.5L20 15v3a2 2 0 0 1-2.2 2A15.5 15.5 0 0 1 4 6.2 2 2 0 0 1 6 4z',
);
/**
 * The line at y = 14 fills the small frame: its stroke covers the 1.3 units left between the
 * frame's upper and lower strokes.
 */
export const PictureInPictureIcon = icon(
  'M5 5h14a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zM12.5 12.5h5v3h-5zM13 14h4',
);
export const PinIcon = icon('M9 3.5h6M10 3.5V10l-3.5 4h11L14 10V3.5M12 14v6.5');
export const PlayIcon = icon('M7 4.5v15l12-7.5z');
export const PlusIcon = icon('M12 5v14M5 12h14');
export const PlusCircleIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 8v8M8 12h8');
export const QuestionIcon = icon(
  'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM9.5 9.5a2.5 2.5 0 1 1 3.6 2.3c-.8.4-1.1.9-1.1 1.7M12 16.7v.01',
);
export const QuoteIcon = icon('M10 7H5v6h5zM10 13a4 4 0 0 1-4 4M19 7h-5v6h5zM19 13a4 4 0 0 1-4 4');
/**
 * Inside the outer ring, circles of radius 3 and 1.4 and a dot have strokes that overlap, which
 * together look like a solid disc of radius 3.85.
 */
export const RecordIcon = icon(
  'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 9a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM12 10.6a1.4 1.4 0 1 0 0 2.8 1.4 1.4 0 0 0 0-2.8zM12 12v.01',
);
/**
 * Both arrows are one shape turned half round about (12, 12): change a point in one and the other
 * needs its opposite.
 */
export const RefreshIcon = icon('M20 11a8 8 0 0 0-14.5-3.5L4 9M4 4v5h5M4 13a8 8 0 0 0 14.5 3.5L20 15M20 20v-5h-5');
export const RepeatIcon = icon('M4 12V9a3 3 0 0 1 3-3h13M17 3l3 3-3 3M20 12v3a3 3 0 0 1-3 3H4M7 21l-3-3 3-3');
export const ReplyIcon = icon('M10 5 4 11l6 6M4 11h9a7 7 0 0 1 7 7v1');
/**
 * The rear window is only a top and a right edge, since the front one covers the rest.
 */
export const RestoreIcon = icon(
  'M6 8h9a1 1 0 0 1 1 1v9a1 1 0 0 1 -1 1h-9a1 1 0 0 1 -1 -1v-9a1 1 0 0 1 1 -1zM9 5h9a1 1 0 0 1 1 1v9',
);
export const RocketIcon = icon(
  'M9 15c0-5 3.5-10 11-11 .5 7-5 11-11 11zM9 15l-3.5-1.5L8 9.8M9 15l1.5 3.5 3.7-2.5M6 17c-1.5.8-2 2-2 3.5 1.5 0 2.7-.5 3.5-2M14.5 8.2a1.3 1.3 0 1 0 0 2.6 1.3 1.3 0 0 0 0-2.6z',
);
export const SchoolIcon = icon('M3 9l9-5 9 5-9 5zM7 11.5v5c3 2 7 2 10 0v-5M21 9v5');
export const ScreenIcon = icon('M5 5h14a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2zM9 21h6');
export const ScreenOffIcon = icon(
  'M3.6 5.6A2 2 0 0 0 3 7v8a2 2 0 0 0 2 2h10M8.5 5H19a2 2 0 0 1 2 2v8a2 2 0 0 1-.6 1.4M9 21h6M4 4l16 16',
);
export const ScreenShareIcon = icon(
  'M5 4h14a2 2 0 0 1 2 2v9a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2v-9a2 2 0 0 1 2 -2zM9 21h6M12 14V8M9.5 10.2 12 7.7l2.5 2.5',
);
/**
 * The handle ends at (16, 16), about 7.07 from the lens's centre at (11, 11), which puts it on the
 * rim of radius 7.
 */
export const SearchIcon = icon('M11 4a7 7 0 1 0 0 14 7 7 0 0 0 0-14zM20 20l-4-4');
export const ShareIcon = icon('M14 4l7 6.5-7 6.5v-4c-5 0-8.5 1.5-11 5 .5-6 4-10 11-10z');
export const ShieldIcon = icon('M12 3l8 3v5.5c0 4.5-3.2 7.7-8 9.5-4.8-1.8-8-5-8-9.5V6z');
export const ShieldCheckIcon = icon('M12 3l8 3v5.5c0 4.5-3.2 7.7-8 9.5-4.8-1.8-8-5-8-9.5V6zM8.5 11.5l2.5 2.5 4.5-5');
export const SignalIcon = icon('M5 12a7 7 0 0 1 14 0M8 14a4 4 0 0 1 8 0M12 16a1 1 0 1 0 0 2 1 1 0 0 0 0-2z');
export const SmileIcon = icon('M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM8.5 14.5a4.5 4.5 0 0 0 7 0M9 9.5v.01M15 9.5v.01');
export const SortIcon = icon('M8 5v14M4.5 15.5 8 19l3.5-3.5M16 19V5M12.5 8.5 16 5l3.5 3.5');
export const SpeakerIcon = icon('M4 10v4h4l5 4V6L8 10zM17 9a4 4 0 0 1 0 6M19.5 6.5a8 8 0 0 1 0 11');
/**
 * The same horn as in `SpeakerIcon` and `SpeakerOffIcon`, so it stays in place when one replaces
 * another. This one has the inner wave alone.
 */
export const SpeakerLowIcon = icon('M4 10v4h4l5 4V6L8 10zM17 9a4 4 0 0 1 0 6');
export const SpeakerOffIcon = icon('M4 10v4h4l5 4V6L8 10zM17 9.5l4 5M21 9.5l-4 5');
export const StarIcon = icon('M12 3.5l2.6 5.4 5.9.8-4.3 4.1 1 5.9-5.2-2.8-5.2 2.8 1-5.9-4.3-4.1 5.9-.8z');
export const StopIcon = icon('M8 6h8a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-8a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2z');
export const StrikethroughIcon = icon(
  'M4 12h16M16.5 8C16 6.2 14.3 5 12 5 9.6 5 8 6.2 8 8c0 1.2.6 2 1.5 2.6M7.5 16c.5 1.8 2.2 3 4.5 3 2.4 0 4-1.2 4-3 0-1.2-.4-2-1.1-2.6',
);
/**
 * The side notches use sweep flag 0, which bends them inwards, while the corners use 1. Three
 * dashes at x = 14 form the tear line.
 */
export const TicketIcon = icon(
  'M3 7.5A1.5 1.5 0 0 1 4.5 6h15A1.5 1.5 0 0 1 21 7.5V10a2 2 0 0 0 0 4v2.5a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 16.5V14a2 2 0 0 0 0-4zM14 6v2.5M14 10.8v2.4M14 15.5V18',
);
export const TrashIcon = icon('M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5');
export const TrophyIcon = icon(
  'M7 4h10v6a5 5 0 0 1-10 0zM7 5.5H4c0 3 1 5 3.5 5.5M17 5.5h3c0 3-1 5-3.5 5.5M12 15v4M8 20.5h8',
);
/**
 * The body of `LockIcon`, with a shackle that stops at (15.7, 6.5) instead of coming down to the
 * body at y = 10.5.
 */
export const UnlockIcon = icon(
  'M7 10.5h10a2 2 0 0 1 2 2v6a2 2 0 0 1 -2 2h-10a2 2 0 0 1 -2 -2v-6a2 2 0 0 1 2 -2zM8 10.5V8a4 4 0 0 1 7.7-1.5M12 14.5v2',
);
export const UploadIcon = icon('M12 16V4.5M7 9l5-5 5 5M4 20h16');
export const UserIcon = icon('M12 4a4 4 0 1 0 0 8 4 4 0 0 0 0-8zM4.5 20.5a7.5 7.5 0 0 1 15 0');
export const UserMinusIcon = icon('M9 4.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7zM3 20a6 6 0 0 1 12 0M15 11h6');
/**
 * `UserMinusIcon` with an upright stroke added, which crosses the bar at its middle, (18, 11).
 */
export const UserPlusIcon = icon('M9 4.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7zM3 20a6 6 0 0 1 12 0M18 8v6M15 11h6');
export const UsersIcon = icon(
  'M9 4.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7zM3 20a6 6 0 0 1 12 0M16 5a3.5 3.5 0 0 1 0 6.5M17.5 14.5A6 6 0 0 1 21 20',
);
export const WalletIcon = icon(
  'M18 8V5.5A1.5 1.5 0 0 0 16.5 4h-11A2 2 0 0 0 5.5 8H19a1.5 1.5 0 0 1 1.5 1.5v9A1.5 1.5 0 0 1 19 20H5.5a2 2 0 0 1-2-2V6M20.5 12H17a2 2 0 0 0 0 4h3.5',
);
export const WarningIcon = icon('M12 4 2.8 20h18.4zM12 10v5M12 17.5v.01');
/**
 * Five bars centred on y = 12, with heights 2, 8, 14, 8 and 2.
 */
export const WaveIcon = icon('M4 11v2M8 8v8M12 5v14M16 8v8M20 11v2');
/**
 * The arcs narrow from 18 to 12 to 6 units, all centred on x = 12 above the dot.
 */
export const WifiIcon = icon('M3 9.5a13 13 0 0 1 18 0M6 13a8.5 8.5 0 0 1 12 0M9 16.3a4.3 4.3 0 0 1 6 0M12 19.5v.01');
