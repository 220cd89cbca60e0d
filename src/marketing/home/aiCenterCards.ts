/** The cards of the AI centre by the names under which pages open them. */
export const AI_CENTER_CARD_KEYS = {
  aiVideo: 'aiVideo',
  aiModel: 'aiModel',
  aiTryOn: 'aiTryOn',
} as const;
