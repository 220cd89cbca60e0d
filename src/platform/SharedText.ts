/** What an application that takes texts gets. */
export interface SharedText {
  title?: string;
  text?: string;
  url?: string;
}
