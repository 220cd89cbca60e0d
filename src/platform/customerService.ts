type CountListener = (count: number) => void;

let listener: CountListener | undefined;

/** The customer-service client. Without one on the device no message ever arrives. */
export const customerService = {
  onUnreadCountChange(fn: CountListener) {
    listener = fn;
  },

  /** Tells of messages that wait to be read. */
  unreadCountChanged(count: number) {
    listener?.(count);
  },
};
