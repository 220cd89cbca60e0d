/** Parts of the assistant that nothing lies behind yet. */
export const ASSISTANT_RELEASE_FEATURES = { tasks: false, attachments: false, modes: false };
