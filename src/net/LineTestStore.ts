/*
 * Holds a list of all lines with their measured times for an observing view. loadLineGroups takes
 * a snapshot from sdnSvc, and setTimes then fills in results one by one.
 */
import { makeAutoObservable } from 'mobx';
import { lineUrls } from './LineSwitcher';
import { sdnSvc } from './sdnSvc';

interface TestedLine {
  lineUrl: string;
  /** Milliseconds; 0 until measured. */
  times: number;
  isUse: boolean;
}

interface TestedGroup {
  name: string;
  code: string;
  lineList: TestedLine[];
}

export class LineTestStore {
  lineGroups: TestedGroup[] = [];

  constructor() {
    makeAutoObservable(this);
  }

  loadLineGroups() {
    // Loading again sets the times back to 0. isUse is fixed at this moment and doesn't follow a
    // later switch.
    this.lineGroups = sdnSvc.lineGroups
      .map(({ name, code, lines }) => ({
        name,
        code,
        lineList: lineUrls(lines).map((lineUrl) => ({
          lineUrl,
          times: 0,
          isUse: lineUrl === sdnSvc.getCurrentUseLineByCode(code),
        })),
      }))
      .filter(({ lineList }) => lineList.length);
  }

  setTimes(lineUrl: string, code: string, times: number) {
    const group = this.lineGroups.find((other) => other.code === code);
    const line = group?.lineList.find((other) => other.lineUrl === lineUrl);
    // A result for a line that is no longer listed is ignored.
    if (line) line.times = times;
  }
}
