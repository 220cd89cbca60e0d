import * as Updates from 'expo-updates';
import type { CodePackage } from './CodePackage';
import { restartMark } from './restartMark';

const labelOf = (id = '') => id.slice(0, 8);

function packageOf({ id, extra }: { id?: string; extra?: object }): CodePackage {
  const { description } = (extra ?? {}) as { description?: unknown };
  return { label: labelOf(id), ...(description ? { description: String(description) } : {}) };
}

/** Builds without a certificate for updates take none; the others refuse what wasn't signed with it. */
export const codeUpdates = {
  /** A browser's page is as old as its last load, and gets all parts of one version only. */
  isPage: false,

  /** The package in use; nothing while the scripts are those that were installed. */
  async running(): Promise<CodePackage | null> {
    const { isEnabled, isEmbeddedLaunch, updateId } = Updates;
    return isEnabled && !isEmbeddedLaunch && updateId ? { label: labelOf(updateId) } : null;
  },

  /** A newer package for those who have this key, or nothing. */
  async check(key: string): Promise<CodePackage | undefined> {
    if (!Updates.isEnabled) return;
    Updates.setUpdateRequestHeadersOverride(key ? { 'expo-channel-name': key } : null);
    const { isAvailable, manifest } = await Updates.checkForUpdateAsync();
    return isAvailable ? packageOf(manifest ?? {}) : undefined;
  },

  /** Ends with a restart. */
  async install(_package: CodePackage): Promise<void> {
    await Updates.fetchUpdateAsync();
    await restartMark.leave();
    await Updates.reloadAsync();
  },
};
