import { loadForSession } from './loadForSession';

/**
 * Answers to a question that stays the same: an older one never undoes a newer one, but until that comes it
 * is better than none. Where each request asks something else, as a search does, `NewestRequest` is right.
 */
export class NewestAnswer {
  private asked = 0;
  private applied = 0;

  apply<Answer>(request: Promise<Answer>, write: (answer: Answer) => void) {
    this.asked += 1;
    const place = this.asked;
    return loadForSession(request, (answer) => {
      if (place < this.applied) return;
      this.applied = place;
      write(answer);
    });
  }
}
