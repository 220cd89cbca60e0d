import { type NativeModule, requireOptionalNativeModule } from 'expo';

declare class TerminalScanner extends NativeModule<{
  PDA_RECEIVE: (scan: { code: string }) => void;
}> {}

/** Newer scripts may reach an application that was built without it. */
const terminal = requireOptionalNativeModule<TerminalScanner>('TerminalScanner');

/** The scanner that is built into a handheld terminal. */
export const terminalScanner = {
  subscribe(listener: (code: string) => void) {
    const subscription = terminal?.addListener('PDA_RECEIVE', ({ code }) => listener(code));
    return () => subscription?.remove();
  },
};
