import { navigationRef } from '../../navigation/navigationRef';

/** An address that an answer names opens within the application, and its page can ask for nothing. */
export const openAnswerLink = (url: string) =>
  navigationRef.navigate('WebScreen', { url, isForeign: true });
