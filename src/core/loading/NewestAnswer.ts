import { loadForSession } from './loadForSession';

/**
 * Answers to a question that stays the same: an older one, an error too, never undoes a newer one, but until
 * that comes it is better than none. Where each request asks something else, as a search does, `NewestRequest`
 * is right.
 */
export class NewestAnswer {
  private asked = 0;
  private applied = 0;

  async apply<Answer>(request: Promise<Answer>, write: (answer: Answer) => void): Promise<void> {
    this.asked += 1;
    const place = this.asked;
    try {
      await loadForSession(request, (answer) => {
        if (place < this.applied) return;
        this.applied = place;
        write(answer);
      });
    } catch (error) {
      if (place > this.applied) throw error;
    }
  }
}
