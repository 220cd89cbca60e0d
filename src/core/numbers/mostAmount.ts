/** No shop sells for as much, also where a shirt costs a million; neither has it as many points or pieces. */
export const MOST_AMOUNT = 1e11;
