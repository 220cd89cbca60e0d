/** From here on the way back to the top is long. */
const FAR = 500;

const TURNED_UP = 30;
const TURNED_DOWN = 20;

/**
 * Tells whether a reader wants back to the top of a list: far down he has turned upwards. A wheel
 * brings him there in many small steps, so they are measured from where he turned.
 */
export class WayBack {
  private direction = 0;
  private turnedAt = 0;
  private last = 0;
  private isWanted = false;

  scrollTo(y: number): boolean {
    const direction = Math.sign(y - this.last) || this.direction;
    if (direction !== this.direction) this.turnedAt = this.last;
    this.direction = direction;
    this.last = y;
    if (y < FAR || y - this.turnedAt > TURNED_DOWN) this.isWanted = false;
    else if (this.turnedAt - y > TURNED_UP) this.isWanted = true;
    return this.isWanted;
  }
}
