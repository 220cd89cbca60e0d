/** What the agent works on by itself. Its times are told as texts. */
export interface Task {
  title: string;
  /** Anything but "running" is done. */
  status: string;
  startedAt: string;
  finishedAt: string;
  /** When it is expected to end. */
  estimate: string;
}

export interface ScheduledTask {
  title: string;
  description: string;
  isEnabled: boolean;
}
