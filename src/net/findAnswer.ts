import { isUnclear } from './isUnclear';
import type { KZError } from './KZError';
import type { ServerResponse } from './NetClient';
import { type SavedRecord, SavedRecordSvc } from './SavedRecordSvc';

interface Save {
  hashKey: string;
  /** Of a record that was changed. */
  id?: number;
  ver?: number;
}

/** With what a gateway answers questions that nobody behind it takes. */
const UNKNOWN = [404, 405, 501];

const wasSaved = (
  reply: ServerResponse<Partial<SavedRecord>>,
): reply is ServerResponse<SavedRecord> => Boolean(reply.data?.val || reply.data?.isSaved);

/**
 * The server's answer to a save, asked for anew; nothing when it has no such one, `null` when it doesn't
 * know the question.
 */
export async function findAnswer({
  hashKey,
  id,
  ver,
}: Save): Promise<ServerResponse<SavedRecord> | undefined | null> {
  try {
    const reply = await SavedRecordSvc.find({ jsonParam: { hashKey, id, ver } });
    return wasSaved(reply) ? reply : undefined;
  } catch (error) {
    // Such a server still makes no second record under the same key.
    const isUnknown = UNKNOWN.includes((error as KZError).response?.status ?? 0);
    if (!isUnknown && isUnclear(error as KZError)) throw error;
    return null;
  }
}
