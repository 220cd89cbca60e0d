/** Under which id the device can be reached now, or a message as its JSON text. */
export type PushEvent = { type: 'cid'; cid: string } | { type: 'payload'; payload: string };

export interface PushClient {
  /** The business server's address at the moment. */
  serverUrl(): string;
  onEvent(event: PushEvent): void;
}
