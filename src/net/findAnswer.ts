import type { Json } from '../core/Json';
import { isUnclear } from './isUnclear';
import type { KZError } from './KZError';
import type { ServerResponse } from './NetClient';
import { RequestSvc } from './RequestSvc';

interface Save {
  hashKey: string;
  /** Of a record that was changed. */
  id?: number;
  ver?: number;
}

/** The server's answer to a save, asked for anew; nothing when it has no such one. */
export async function findAnswer<Reply = Json>({
  hashKey,
  id,
  ver,
}: Save): Promise<ServerResponse<Reply> | undefined> {
  try {
    const reply = await RequestSvc.findSavedBill({ jsonParam: { hashKey, id, ver } });
    return reply.data?.val || reply.data?.isSaved ? reply : undefined;
  } catch (error) {
    // A server that doesn't know the question still refuses a second record under the same key.
    if (isUnclear(error as KZError)) throw error;
    return undefined;
  }
}
