/** What a button of a page has sent: the text of each of its fields. */
export type PageForm = Partial<Record<string, string>>;
