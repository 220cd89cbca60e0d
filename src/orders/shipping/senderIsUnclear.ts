/** The server's refusal of a parcel whose sender the carrier can't find, in whichever language it says so. */
export const SENDER_IS_UNCLEAR = -5030;
