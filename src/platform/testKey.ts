/** For tests: a sign that is typed at this moment, however long the machine takes. All at one moment come from a scanner. */
export function testKey(key: string, time = 10_000, more?: KeyboardEventInit) {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more });
  return Object.defineProperty(event, 'timeStamp', { value: time });
}
