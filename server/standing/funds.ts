import { sum } from '../core/records/amounts';

/** Money at hand. Some of it are gifts, or was once recharged. */
export class Funds {
  constructor(
    public money: number,
    public gift = 0,
    public recharged = 0,
  ) {}

  /** Takes some of it to pay with: gifts first, and what was recharged last. */
  take(most: number) {
    const money = Math.min(this.money, most);
    const gift = Math.min(this.gift, money);
    const own = sum([this.money, -this.gift, -this.recharged]);
    const recharged = Math.max(0, sum([money, -gift, -own]));
    this.money = sum([this.money, -money]);
    this.gift = sum([this.gift, -gift]);
    this.recharged = sum([this.recharged, -recharged]);
    return { money, gift, recharged };
  }
}
