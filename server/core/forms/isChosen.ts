/** A ticked box, or one that the sender doesn't know. */
export const isChosen = (choice: unknown) => String(choice) !== 'false';
