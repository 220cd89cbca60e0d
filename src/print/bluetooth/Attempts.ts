/** Whoever wants the same device meanwhile shares the attempt: a second one would end the first. */
export class Attempts<Result> {
  private readonly running = new Map<string, Promise<Result>>();

  share(id: string, begin: () => Promise<Result>) {
    const attempt = this.running.get(id) ?? begin().finally(() => this.running.delete(id));
    this.running.set(id, attempt);
    return attempt;
  }
}
