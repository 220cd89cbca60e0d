/**
 * Keeps the addresses of each service in groups and moves a group to another address when the one
 * in use stops answering. setLinesByCode and lineFailed start a check that runs on its own: it
 * probes the current address several times and, if that has failed, takes the one that answers
 * first. The address in use per group code is the shared state, and it may change while a check
 * waits. The owner hears of changes through the callbacks in Options.
 */
export interface Line {
  domain?: string;
  ip?: string;
}

export interface LineGroup {
  readonly name: string;
  code: string;
  /** A line has failed when `fail` of `total` checks in a row of them did. */
  condition: { total: number; fail: number; dontCheckSelf?: boolean };
  lines: Line[];
}

interface Options {
  lineGroups: LineGroup[];
  onLinesSet(code: string, urls: string[]): void;
  onLineChange(code: string, url: string): void;
  onSuccess(code: string, url: string, switched: boolean): void;
  log(message: string): void;
  getTestLineUrl(lineUrl: string): string;
}

const PROBE_TIMEOUT_MS = 5000;

/**
 * Puts a line's domain before its ip and drops blanks: [{ domain: 'a', ip: 'b' }, { ip: 'c' }]
 * gives a, b, c.
 */
export const lineUrls = (lines: Line[]) =>
  lines.flatMap(({ domain, ip }) => [domain, ip]).filter((url): url is string => Boolean(url));

/** Knows which line of each service is in use, and leaves one that no longer answers. */
export class LineSwitcher {
  private inUse = new Map<string, string>();

  constructor(private options: Options) {}

  get lineGroups() {
    return this.options.lineGroups;
  }

  formatGroupUrl(domainUrl: string, ipUrl?: string): Line {
    return { domain: domainUrl, ip: ipUrl };
  }

  setLinesByCode(lines: Line[], code: string) {
    const group = this.group(code);
    if (!group) return;
    group.lines = lines;
    const urls = lineUrls(lines);
    this.options.onLinesSet(code, urls);
    const current = this.inUse.get(code);
    // An address that is still listed stays in use; otherwise the first takes over, or none if the
    // list is empty.
    if (!current || !urls.includes(current)) this.use(code, urls[0]);
    // The check isn't awaited, so the method returns with the first choice in place and a switch
    // may follow.
    if (urls.length > 1 && !group.condition.dontCheckSelf) this.checkLineInUse(group);
  }

  getCurrentUseLineByCode(code: string) {
    return this.inUse.get(code);
  }

  /**
   * Gives the first domain of the group, which needn't be the line in use.
   */
  getDomainByCode(code: string) {
    return this.group(code)?.lines.find(({ domain }) => domain)?.domain;
  }

  /**
   * Unlike use, this doesn't call onLineChange: it serves a caller that has already switched by
   * itself.
   */
  setCurrentUseLineByCode(code: string, url: string) {
    this.inUse.set(code, url);
  }

  /** The line that answers first. */
  async fetchFastestUrl(code = 'base', except?: string) {
    const urls = lineUrls(this.group(code)?.lines ?? []).filter((url) => url !== except);
    const answering = urls.map(async (url) => {
      if (!(await this.answers(url))) throw new Error(`${url} doesn't answer`);
      return url;
    });
    // Promise.any passes over failures and rejects when all fail or the list is empty; that
    // becomes undefined.
    return Promise.any(answering).catch(() => undefined);
  }

  /** A request got no answer: is it the line? */
  lineFailed(requestUrl: string) {
    for (const group of this.lineGroups) {
      const url = this.inUse.get(group.code);
      // With a single address there is nothing to move to, so no check is made.
      const hasOther = lineUrls(group.lines).length > 1;
      if (url && hasOther && requestUrl.startsWith(url)) this.checkLineInUse(group);
    }
  }

  private async checkLineInUse({ code, condition: { total, fail } }: LineGroup) {
    const url = this.inUse.get(code);
    if (!url) return;
    let failed = 0;
    // Stops as soon as the verdict is certain. With total 3 and fail 2, two good answers end it,
    // since one check left can't make two failures.
    for (let left = total; failed < fail && failed + left >= fail; left -= 1) {
      if (!(await this.answers(url))) failed += 1;
    }
    const other = failed >= fail ? await this.fetchFastestUrl(code, url) : undefined;
    // The line may have been changed during the probes; the verdict then concerns an address no
    // longer in use and is dropped.
    if (this.inUse.get(code) !== url) return;
    if (other) this.use(code, other);
    if (failed >= fail) this.options.log(`line "${code}" failed: ${url}, next: ${other}`);
    // When the line failed and no other answers, it stays in use and no success is announced.
    if (other || failed < fail) this.options.onSuccess(code, other ?? url, Boolean(other));
  }

  private use(code: string, url: string | undefined) {
    if (!url) {
      this.inUse.delete(code);
      return;
    }
    this.inUse.set(code, url);
    this.options.onLineChange(code, url);
  }

  private group(code: string) {
    return this.options.lineGroups.find((group) => group.code === code);
  }

  async answers(url: string) {
    const controller = new AbortController();
    const timer = setTimeout(() => controller.abort(), PROBE_TIMEOUT_MS);
    try {
      const { signal } = controller;
      // A status outside 200 to 299 counts as no answer, just as a network error or the abort
      // after five seconds does.
      return (await fetch(this.options.getTestLineUrl(url), { signal })).ok;
    } catch {
      return false;
    } finally {
      clearTimeout(timer);
    }
  }
}
