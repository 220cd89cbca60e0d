/** Carries the demonstration centre's wishes between screens. */
export class DemonstrationSvc {
  private static instance?: DemonstrationSvc;

  static shared() {
    DemonstrationSvc.instance ??= new DemonstrationSvc();
    return DemonstrationSvc.instance;
  }

  readonly enable = true;
  /** A sample shop was opened, and its functions are still to be shown. */
  shouldShowShortcut = false;
}
