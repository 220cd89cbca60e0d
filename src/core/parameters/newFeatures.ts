import type { TextKey } from '../texts/i18n';

/** What is new in this version. Each entry has a guide of its own. */
export const newFeatures: { version: string; data: { key: string; title: TextKey }[] } = {
  version: '3.5.5',
  data: [{ key: '3.5.5', title: 'onlinePayGuide' }],
};

/** Under which the device keeps the last version whose news were shown, or weren't news. */
export const NEWS_SEEN = { key: 'newFeatureVersion' };
