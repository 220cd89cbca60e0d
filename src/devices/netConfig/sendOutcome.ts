/*
 * Turns the answer to the sent settings into a log line, a statistics record and, where the set-up
 * ends, a failure. Callers must go by `failure`, not by `record.success`: a timeout or network
 * error is recorded as unsuccessful but has no failure, so the set-up goes on to the online check.
 */
import type { NetConfigRecord } from './netConfigRecords';
import type { NetConfigFailure, SetupSendResult } from './netConfigTypes';

interface Outcome {
  line: string;
  record: Omit<NetConfigRecord, 'step'>;
  /** Without one the printer has its settings, or may have them. */
  failure?: NetConfigFailure;
}

/** What is written down of an answer to the settings, and whether the set-up ends with it. */
export function sendOutcome(answer: SetupSendResult, durationMs: number): Outcome {
  const { attempts } = answer;
  const failed = (line: string, reason: string, failure?: NetConfigFailure): Outcome => ({
    line,
    failure,
    record: { success: false, attempts, durationMs, reason },
  });
  if (answer.kind === 'accepted') {
    const line = `下发成功 ${attempts}次/${durationMs}ms`;
    return { line, record: { success: true, attempts, durationMs } };
  }
  if (answer.kind === 'rejected') {
    const { code, result } = answer;
    // With code 3 and no result the line ends in `code=3 result=-` and the reason is
    // `rejected:3:`.
    return failed(
      `打印机拒绝 code=${code} result=${result ?? '-'}`,
      `rejected:${code}:${result ?? ''}`,
      { stage: 'send', reason: 'printer-rejected', detail: result },
    );
  }
  if (answer.kind === 'invalid-response') {
    const { status } = answer;
    const detail = `HTTP ${status}`;
    return failed(`下发响应无法解析 status=${status}`, `invalid-response:${status}`, {
      stage: 'send',
      reason: 'invalid-response',
      detail,
    });
  }
  if (answer.kind === 'unreachable') {
    const { message: detail } = answer;
    // The stage is `probe`, since the printer wasn't found and no settings left the phone.
    return failed(`下发前网关不可达: ${detail}`, `unreachable:${detail}`, {
      stage: 'probe',
      reason: 'probe-unreachable',
      detail,
    });
  }
  // Just `timeout` and `network-error` are left here; the latter gives, say,
  // `unconfirmed:network-error:reset`.
  const what = answer.kind === 'timeout' ? answer.kind : `network-error:${answer.message}`;
  return failed(`下发未收到响应(${what}),进上线确认由轮询判定`, `unconfirmed:${what}`);
}
