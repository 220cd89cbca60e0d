import { stores } from '../core/stores';
import { captureDuoSessionOwner, isDuoSessionOwnerValid } from '../duo/DuoSessionOwner';
import { KZError } from '../net/KZError';
import type { Params } from '../net/NetClient';
import { speaksOfSession } from '../net/sessionEnded';
import { authApi } from './authApi';
import { leaveEndedSession } from './leaveEndedSession';

/** Who asks for the session or ends it deals with the answer himself. */
const OWN_WAYS = ['vx-mdm-session-valid', 'vx-mdm-user-logout'];

async function hasEnded() {
  try {
    return !(await authApi.checkSession()).data?.val;
  } catch (error) {
    return speaksOfSession(error as KZError);
  }
}

let question: Promise<boolean> | undefined;

/**
 * A refusal can be meant for an earlier session, so the server is asked once. If this one has ended, the
 * user hears it here, and whoever was refused has nothing to add.
 */
export async function askForSession(error: KZError, { apiKey = '' }: Params): Promise<KZError> {
  const owner = captureDuoSessionOwner(stores);
  if (!speaksOfSession(error) || !owner?.user || OWN_WAYS.includes(apiKey)) return error;
  if (isDuoSessionOwnerValid(owner, stores)) {
    question ??= hasEnded().finally(() => {
      question = undefined;
    });
    if (!(await question)) return error;
    if (isDuoSessionOwnerValid(owner, stores)) leaveEndedSession(error.message);
  }
  return new KZError(error.type, '', error);
}
