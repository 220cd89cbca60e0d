import { appVersion } from './appVersion';
import { device } from './device';

interface Details {
  tags?: Record<string, string>;
  fingerprint?: string[];
}

interface Breadcrumb {
  category: string;
  message: string;
  level: 'info' | 'warning' | 'error';
}

interface Report extends Details {
  message: string;
  stack?: string;
  breadcrumbs: Breadcrumb[];
}

interface StartOptions {
  /** Where reports are posted as JSON; none are sent without it. */
  dsn: string;
  environment: 'prod' | 'test';
  maxBreadcrumbs?: number;
}

const KEPT_REPORTS = 50;

/** Without it nobody finds the fault again. */
const source = { release: appVersion, system: `${device.os} ${device.systemVersion}` };

let options: StartOptions | undefined;
let breadcrumbs: Breadcrumb[] = [];
const reports: Report[] = [];

function report(message: string, details: Details, stack?: string) {
  const entry: Report = { message, stack, ...details, breadcrumbs: [...breadcrumbs] };
  reports.push(entry);
  if (reports.length > KEPT_REPORTS) reports.shift();
  if (!options?.dsn) return;
  fetch(options.dsn, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...entry, ...source, environment: options.environment }),
  }).catch(() => undefined);
}

/** Tells the maker what went wrong. Nothing leaves the device before `start`. */
export const crashReport = {
  reports: reports as readonly Report[],

  start(initial: StartOptions) {
    options = initial;
  },

  captureException(error: unknown, details: Details = {}) {
    if (error instanceof Error) report(`${error.name}: ${error.message}`, details, error.stack);
    else report(String(error), details);
  },

  captureMessage(message: string, details: Details = {}) {
    report(message, details);
  },

  addBreadcrumb(breadcrumb: Breadcrumb) {
    breadcrumbs = [...breadcrumbs, breadcrumb].slice(-(options?.maxBreadcrumbs ?? 30));
  },
};
