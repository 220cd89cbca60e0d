import { NetClient, type ServerResponse } from '../net/NetClient';
import type { TableType } from './tableTypes';

interface SyncRequest {
  table: TableType;
  /** The watermark of the last page, "" for everything. */
  lastSyncTime: string;
  pageSize: number;
}

export interface SyncPage {
  /** Rows with the columns of the local table; `flag` -1 where the server dropped one. */
  rows: Record<string, unknown>[];
  lastSyncTime: string;
  /** The watermark belongs to other data: the rows begin with the first one. */
  isFromStart?: boolean;
  more: boolean;
}

export const syncApi = {
  sync(params: SyncRequest): Promise<ServerResponse<SyncPage>> {
    return NetClient.post('/api.do', { apiKey: 'vx-syncdata', ...params }, { repeatTimes: 1 });
  },
};
