import { requireOptionalNativeModule } from 'expo';

const native = requireOptionalNativeModule<{ wait(ms: number): Promise<void> }>('BackgroundTimer');

/** Newer scripts may reach an application that was built without it. */
const wait = (ms: number) =>
  native?.wait(ms) ?? new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Waits that belong to no screen: the system stops ordinary timers when another one is in front. */
export const timers = {
  start(ms: number, callback: () => void) {
    let isEnded = false;
    wait(ms).then(() => isEnded || callback());
    return () => {
      isEnded = true;
    };
  },
  sleep: wait,
};
