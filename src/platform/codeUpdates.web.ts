import type { CodePackage } from './CodePackage';

const SCRIPT = /_expo\/static\/js\/[^"'\s]+\.js/g;

const scriptsIn = (page: string) => page.match(SCRIPT) ?? [];

/** The names of the scripts say which version it is, and the server's page names the newest. */
export const codeUpdates = {
  isPage: true,

  running: async (): Promise<CodePackage | null> => null,

  async check(_key: string): Promise<CodePackage | undefined> {
    const answer = await fetch('/', { cache: 'no-store' });
    if (!answer.ok) throw new Error(`The page answers ${answer.status}`);
    const here = document.documentElement.outerHTML;
    const newer = scriptsIn(await answer.text()).find((script) => !here.includes(script));
    return newer ? { label: newer.slice(-11, -3) } : undefined;
  },

  async install(_package: CodePackage): Promise<void> {
    globalThis.location.reload();
  },
};
