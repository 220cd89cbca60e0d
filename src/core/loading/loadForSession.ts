import { runInAction } from 'mobx';
import { captureSession } from './captureSession';

/** Writes an answer into the stores, unless the user or the shop has changed since it was asked for. */
export async function loadForSession<Answer>(
  request: Promise<Answer>,
  apply: (answer: Answer) => void,
) {
  const isSameSession = captureSession();
  const answer = await request;
  if (isSameSession()) runInAction(() => apply(answer));
  return answer;
}
