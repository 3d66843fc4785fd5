/**
 * The screens and dialogs that one feature may show from another, each loaded when it is first shown.
 * A feature imports its own screens directly; to load one late it takes it from here if listed, or uses `onDemand`.
 *
 * To add one, declare it with the props type that its own file exports:
 *
 *     export const OrderDialog: Screen<OrderDialogProps> = onDemand(
 *       async () => (await import(`./marketplace/orders/order-dialog.tsx`)).OrderDialog,
 *     );
 *
 * The backticks matter: these are the only imports from a lower layer to a higher one, and the linter, which refuses
 * import cycles, follows only quoted paths.
 *
 * So does the type annotation: the types of two screens that show each other can't be inferred. A dialog with an `open`
 * prop may stay mounted; it is loaded when that first becomes true. Use a screen like any other component:
 *
 *     import { SettingsModal } from '../screens.ts';
 *     <SettingsModal open={open} onClose={close} defaultTab="help" />
 */
import type { ComponentType } from 'react';
import type { CdkRedeemModalProps } from './accelerator/cdk/cdk-redeem-modal.tsx';
import type { InviteRewardModalProps } from './app/invite-reward/invite-reward-modal.tsx';
import type { CommunityHomeProps } from './community/home/community-home.tsx';
import type { TextChannelProps } from './community/text/text-channel.tsx';
import type { BackpackModalProps } from './energy/backpack/backpack-modal.tsx';
import type { EnergySupplyOverlayProps } from './energy/energy-supply-overlay.tsx';
import type { InviteShareModalProps } from './guilds/invite/invite-share-modal.tsx';
import type { SearchGuildModalProps } from './guilds/joining/search-guild-modal.tsx';
import { type OnDemand, onDemand } from './kit/on-demand.tsx';
import type { CompanionDetailsProps } from './marketplace/companions/companion-details.tsx';
import type { OrderDialogProps } from './marketplace/orders/order-dialog.tsx';
import type { ComradeServicesProps } from './marketplace/pane/comrade-services.tsx';
import type { CompanionDialogProps } from './marketplace/parts/companion-dialog.tsx';
import type { MessagesModalProps } from './messaging/conversations/messages-modal.tsx';
import type { FriendProfileModalProps } from './messaging/people/friend-profile-modal.tsx';
import type { ReportReasonModalProps } from './messaging/people/report-reason-modal.tsx';
import type { UserPopupCardProps } from './messaging/people/user-popup-card.tsx';
import type { SettingsModalProps } from './settings/settings-modal.tsx';
import type { VoiceChannelViewProps } from './voice-rooms/channel/voice-channel-view.tsx';
import type { RecruitHallProps } from './voice-rooms/hall/recruit-hall.tsx';
import type { RoomVoiceViewProps } from './voice-rooms/room/room-voice-view.tsx';
import type { CreateRoomDialogProps } from './voice-rooms/room-form/create-room-dialog.tsx';
import type { UniversityTeamsSectionProps } from './voice-rooms/teams/university-teams-section.tsx';

type Screen<Props> = ComponentType<Props>;

export const SettingsModal: OnDemand<SettingsModalProps> = onDemand(
  async () => (await import(`./settings/settings-modal.tsx`)).SettingsModal,
);
export const MessagesModal: Screen<MessagesModalProps> = onDemand(
  async () => (await import(`./messaging/conversations/messages-modal.tsx`)).MessagesModal,
);
export const UserPopupCard: Screen<UserPopupCardProps> = onDemand(
  async () => (await import(`./messaging/people/user-popup-card.tsx`)).UserPopupCard,
);
export const FriendProfileModal: Screen<FriendProfileModalProps> = onDemand(
  async () => (await import(`./messaging/people/friend-profile-modal.tsx`)).FriendProfileModal,
);
export const ReportReasonModal: Screen<ReportReasonModalProps> = onDemand(
  async () => (await import(`./messaging/people/report-reason-modal.tsx`)).ReportReasonModal,
);
export const SearchGuildModal: Screen<SearchGuildModalProps> = onDemand(
  async () => (await import(`./guilds/joining/search-guild-modal.tsx`)).SearchGuildModal,
);
export const InviteRewardModal: Screen<InviteRewardModalProps> = onDemand(
  async () => (await import(`./app/invite-reward/invite-reward-modal.tsx`)).InviteRewardModal,
);
export const EnergySupplyOverlay: Screen<EnergySupplyOverlayProps> = onDemand(
  async () => (await import(`./energy/energy-supply-overlay.tsx`)).EnergySupplyOverlay,
  { loadAtMount: true },
);
export const BackpackModal: Screen<BackpackModalProps> = onDemand(
  async () => (await import(`./energy/backpack/backpack-modal.tsx`)).BackpackModal,
);
export const OrderDialog: Screen<OrderDialogProps> = onDemand(
  async () => (await import(`./marketplace/orders/order-dialog.tsx`)).OrderDialog,
);
export const InviteShareModal: Screen<InviteShareModalProps> = onDemand(
  async () => (await import(`./guilds/invite/invite-share-modal.tsx`)).InviteShareModal,
);
export const RecruitHall: Screen<RecruitHallProps> = onDemand(
  async () => (await import(`./voice-rooms/hall/recruit-hall.tsx`)).RecruitHall,
);
export const RoomVoiceView: Screen<RoomVoiceViewProps> = onDemand(
  async () => (await import(`./voice-rooms/room/room-voice-view.tsx`)).RoomVoiceView,
);
export const VoiceChannelView: Screen<VoiceChannelViewProps> = onDemand(
  async () => (await import(`./voice-rooms/channel/voice-channel-view.tsx`)).VoiceChannelView,
);
export const TextChannel: Screen<TextChannelProps> = onDemand(
  async () => (await import(`./community/text/text-channel.tsx`)).TextChannel,
);
export const CommunityHome: Screen<CommunityHomeProps> = onDemand(
  async () => (await import(`./community/home/community-home.tsx`)).CommunityHome,
);
export const CreateRoomDialog: Screen<CreateRoomDialogProps> = onDemand(
  async () => (await import(`./voice-rooms/room-form/create-room-dialog.tsx`)).CreateRoomDialog,
);
export const UniversityTeamsSection: Screen<UniversityTeamsSectionProps> = onDemand(
  async () => (await import(`./voice-rooms/teams/university-teams-section.tsx`)).UniversityTeamsSection,
);
export const CdkRedeemModal: Screen<CdkRedeemModalProps> = onDemand(
  async () => (await import(`./accelerator/cdk/cdk-redeem-modal.tsx`)).CdkRedeemModal,
);
export const ComradeServices: Screen<ComradeServicesProps> = onDemand(
  async () => (await import(`./marketplace/pane/comrade-services.tsx`)).ComradeServices,
);
export const CompanionDialog: Screen<CompanionDialogProps> = onDemand(
  async () => (await import(`./marketplace/parts/companion-dialog.tsx`)).CompanionDialog,
);
export const CompanionDetails: Screen<CompanionDetailsProps> = onDemand(
  async () => (await import(`./marketplace/companions/companion-details.tsx`)).CompanionDetails,
);
