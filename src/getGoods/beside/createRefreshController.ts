import { RefreshState } from '../../components/list/RefreshState';
import type {
  ListLoadKind,
  ListRefreshDriver,
  PagedSource,
} from '../../components/list/useFlatListRefresh';
import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import { isCancel } from '../../net/isCancel';
import type { KZError } from '../../net/KZError';
import type { PlatformSession } from '../PlatformSvc';
import type { ServiceActivity } from './createServiceMenu';

type SetState = (state: RefreshState) => void;

interface Run {
  cancel(): void;
  process(): void;
}

interface Job {
  key: string;
  isFresh: () => boolean;
  run: () => void;
  cancelIssued?: () => void;
}

/** A list whose loads belong together. */
interface Channel {
  store: object;
  /** Counts the changes of what the list is asked by: whatever was begun before one is out of date. */
  revision: number;
  latest?: Run;
}

/** Why a list couldn't be loaded. */
interface Notice {
  id: number;
  message: string;
}

interface RunOptions {
  setState?: SetState;
  /** The tab that the load belongs to; a first load belongs to none. */
  expectedTab?: number;
}

interface Platform {
  slbUse?: PlatformSession;
}

const BUSY: Record<ListLoadKind, RefreshState> = {
  initial: RefreshState.HeaderRefreshing,
  header: RefreshState.HeaderRefreshing,
  footer: RefreshState.FooterRefreshing,
};

const parts = ({ slbUse }: Platform) => [slbUse?.slbUrl, slbUse?.sessionId].join(' ');

/**
 * The loads of a page that stands beside another one. They wait while the page isn't in use, and what the
 * user has gone on from is dropped. `later` runs work once nothing moves any more, and gives the end of it.
 */
export function createRefreshController(
  activity: ServiceActivity,
  platform: Platform,
  later: (work: () => void) => () => void,
) {
  let isMounted = false;
  let isRetired = false;
  let shownTab = 0;
  const channels = new Map<string, Channel>();
  // biome-ignore lint/suspicious/noExplicitAny: each list has a store of its own
  const drivers = new Map<string, ListRefreshDriver<any>>();
  const jobs = new Map<string, Job>();
  const notices = new Map<string, Notice>();
  const listeners = new Set<() => void>();
  let noticed = 0;

  function announce() {
    for (const listener of listeners) listener();
  }
  function removeNotice(name: string) {
    if (notices.delete(name)) announce();
  }
  function tell(name: string, error: Error) {
    if (isCancel(error) || CommonErrorDealSvc.getInstance().dealError(error as KZError)) return;
    noticed += 1;
    notices.set(name, { id: noticed, message: error.message });
    announce();
  }

  const isValid = () => isMounted && !isRetired && activity.valid();
  const canStart = (tab?: number) => isValid() && (tab === undefined || tab === shownTab);

  function channelOf(name: string, store: object) {
    const known = channels.get(name) ?? { store, revision: 0 };
    channels.set(name, known);
    return known;
  }

  function cancelJob(job: Job) {
    job.cancelIssued?.();
    if (jobs.get(job.key) === job) jobs.delete(job.key);
  }

  function start(job: Job) {
    jobs.delete(job.key);
    job.run();
  }

  /** Each job starts once nothing moves, if it still has a sense then; otherwise it waits on. */
  function drainJobs() {
    for (const job of jobs.values()) {
      if (job.cancelIssued || !canStart()) continue;
      if (!job.isFresh()) cancelJob(job);
      else {
        job.cancelIssued = later(() => {
          job.cancelIssued = undefined;
          if (jobs.get(job.key) !== job) return;
          if (!job.isFresh()) cancelJob(job);
          else if (canStart()) start(job);
        });
      }
    }
  }

  const controller = {
    setTab(tab: number) {
      shownTab = tab;
    },

    /** Changes what a list is asked by. Gives false where that isn't the user's any more. */
    mutate(name: string, store: object, tab: number, change: () => void) {
      if (!canStart(tab)) return false;
      const channel = channelOf(name, store);
      if (channel.store !== store) return false;
      channel.revision += 1;
      channel.latest?.cancel();
      removeNotice(name);
      if (!canStart(tab)) return false;
      change();
      return true;
    },

    /** Puts off work of a list; another one under the same key takes its place. Gives the end of it. */
    defer(name: string, key: string, store: object, run: () => void) {
      const channel = channelOf(name, store);
      if (isRetired || !isMounted || channel.store !== store) return () => undefined;
      const former = jobs.get(key);
      if (former) cancelJob(former);
      const { revision } = channel;
      const isFresh = () => !isRetired && channel.revision === revision;
      const job: Job = { key, run, isFresh };
      jobs.set(key, job);
      drainJobs();
      return () => cancelJob(job);
    },

    /**
     * Loads a list. Where the session on the platform was another one in the end, its rows may be those of
     * somebody else: it is loaded once more. What fails becomes a notice.
     */
    run(
      name: string,
      store: Partial<Pick<PagedSource, 'isNoMoreData'>>,
      kind: ListLoadKind,
      load: () => Promise<unknown>,
      { setState, expectedTab }: RunOptions = {},
    ): Promise<void> {
      const channel = channelOf(name, store);
      if (channel.store !== store || !canStart(expectedTab)) return Promise.resolve();
      channel.latest?.cancel();
      removeNotice(name);
      setState?.(BUSY[kind]);
      return new Promise((resolve) => {
        let outcome: { error?: Error } | undefined;
        const end = (state: RefreshState) => {
          if (channel.latest !== run) return;
          channel.latest = undefined;
          setState?.(state);
        };
        const run: Run = {
          cancel() {
            end(RefreshState.Idle);
            resolve();
          },
          process() {
            if (!outcome || channel.latest !== run) return;
            if (isRetired || activity.terminal()) run.cancel();
            if (!isValid()) return;
            end(store.isNoMoreData ? RefreshState.NoMoreData : RefreshState.Idle);
            if (outcome.error) tell(name, outcome.error);
            resolve();
          },
        };
        channel.latest = run;
        const attempt = async (isLast: boolean): Promise<{ error?: Error }> => {
          const session = parts(platform);
          try {
            await load();
          } catch (error) {
            return { error: error as Error };
          }
          const isRenewed = session !== parts(platform) && session !== ' ';
          return isRenewed && !isLast && channel.latest === run ? attempt(true) : {};
        };
        attempt(false).then((found) => {
          outcome = found;
          run.process();
        });
      });
    },

    /** Reads what stands above the lists, such as a chart, as soon as the page is in use. */
    loadFigures(name: string, store: object, load: () => Promise<unknown>) {
      controller.defer(name, name, store, () => controller.run(name, store, 'header', load));
    },

    /** Lets a list ask through here for its loads. */
    forList<Store extends PagedSource>(name: string, own: Store, tab: number) {
      const known: ListRefreshDriver<Store> = drivers.get(name) ?? {
        run: (kind, store, load, setState) =>
          store === own
            ? controller.run(name, store, kind, load, {
                setState,
                expectedTab: kind === 'initial' ? undefined : tab,
              })
            : undefined,
        deferInitial: (start) => controller.defer(name, `${name}.initial`, own, start),
      };
      drivers.set(name, known);
      return known;
    },

    /** The newest one; it stays until it is closed, or its list is asked for anew. */
    notice: () => [...notices.values()].at(-1),
    closeNotice(id: number) {
      for (const [name, notice] of notices) if (notice.id === id) removeNotice(name);
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },

    /** The page or its use may have changed: what waited for that goes on. */
    refresh() {
      if (!isMounted) return;
      if (activity.terminal()) return controller.retire();
      for (const { latest } of channels.values()) latest?.process();
      drainJobs();
    },

    /** Ends all that is under way, for good. */
    retire() {
      if (isRetired) return;
      isRetired = true;
      for (const job of jobs.values()) cancelJob(job);
      for (const { latest } of channels.values()) latest?.cancel();
      notices.clear();
      announce();
    },
    mount() {
      isMounted = true;
      return activity.subscribe(controller.refresh);
    },
    dispose() {
      isMounted = false;
      controller.retire();
    },
  };
  return controller;
}

export type RefreshController = ReturnType<typeof createRefreshController>;
