/** Those who want to hear of something, in the order in which they came. */
export class Observers<News extends unknown[]> {
  private observers: ((...news: News) => void)[] = [];

  /** Gives the function that ends it. */
  add(observer: (...news: News) => void) {
    const added = (...news: News) => observer(...news);
    this.observers = [...this.observers, added];
    return () => {
      this.observers = this.observers.filter((other) => other !== added);
    };
  }

  tell(...news: News) {
    for (const observer of this.observers) observer(...news);
  }
}
