import type { SignState } from './walletApi';

const PAUSE_MS = 2000;
const SIGNED = 1;
const FAILED = [-1, -2];

/** Asks the bank until a contract is signed or refused. One asks at a time, and none after the end. */
export class SignPolling {
  private run?: object;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly ask: () => Promise<Pick<SignState, 'status'>>) {}

  start(onSettled: (isSigned: boolean) => void) {
    this.stop();
    const run = {};
    this.run = run;
    const poll = async () => {
      const status = await this.ask().then(
        (state) => state.status,
        () => undefined,
      );
      if (this.run !== run) return;
      if (status === SIGNED || FAILED.includes(Number(status))) {
        this.stop();
        onSettled(status === SIGNED);
        return;
      }
      this.timer = setTimeout(poll, PAUSE_MS);
    };
    poll();
  }

  stop() {
    this.run = undefined;
    clearTimeout(this.timer);
  }
}
