import type { Json } from '../core/Json';
import { NetClient, type Params, type RequestOptions } from './NetClient';

/** What a method that lists answers. */
export interface Rows<Row> {
  rows?: Row[];
  total?: number;
  sum?: Record<string, Json>;
}

/** One method of the business server, typed by what it answers. A failure rejects with a `KZError`. */
export const operation =
  <Reply = unknown>(apiKey: string, options?: RequestOptions) =>
  (params: Params = {}) =>
    NetClient.post<Reply>('/api.do', { apiKey, ...params }, options);
