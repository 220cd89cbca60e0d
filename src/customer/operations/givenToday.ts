/** Some customers of the crowd got one of the coupons today already: only a person knows whether again is meant. */
export const GIVEN_TODAY = -1105;
