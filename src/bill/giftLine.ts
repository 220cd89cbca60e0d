/** The `typeId` of goods on a bill that cost nothing. */
export const GIFT_LINE = 2;

export const isGiftLine = ({ typeId }: { typeId?: unknown }) => Number(typeId) === GIFT_LINE;
