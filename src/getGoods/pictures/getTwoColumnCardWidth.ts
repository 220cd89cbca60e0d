const SPACING = 24;

/** How wide each of two cards side by side is. */
export const getTwoColumnCardWidth = (width: number) => Math.max(0, (width - SPACING) / 2);
