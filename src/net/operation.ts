import { NetClient, type Params, type RequestOptions } from './NetClient';

/** One method of the business server, typed by what it answers. A failure rejects with a `KZError`. */
export const operation =
  <Reply = unknown>(apiKey: string, options?: RequestOptions) =>
  (params: Params = {}) =>
    NetClient.post<Reply>('/api.do', { apiKey, ...params }, options);
