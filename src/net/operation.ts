import { NetClient, type RequestOptions } from './NetClient';

/** What a method that lists answers. */
export interface Rows<Row, Sums = Record<string, number>> {
  rows?: Row[];
  total?: number;
  sum?: Sums;
}

/** One method of the business server, typed by what it answers. A failure rejects with a `KZError`. */
export const operation =
  <Reply = unknown>(apiKey: string, options?: RequestOptions) =>
  (params: object = {}) =>
    NetClient.post<Reply>('/api.do', { apiKey, ...params }, options);
