/** A prompt offers questions; everything else is said. */
export const MessageType = { text: 0, prompt: 1 } as const;
