import type { SystemNotices } from './SystemNotice';

/** A phone's own notifications need a service that reaches closed applications. */
export const systemNotices: SystemNotices = {
  isAvailable: false,
  ask: async () => false,
  show: () => undefined,
  closeAll: () => undefined,
};
