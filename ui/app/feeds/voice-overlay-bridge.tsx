/** Carries who speaks to the overlay window. Draws nothing. */
export function VoiceOverlayBridge() {
  return null;
}
