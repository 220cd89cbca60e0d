/*
 * Checks how a code gets from the camera's picture to the adaptor: where it lies in the view,
 * which one is chosen, how often one label counts and which formats are looked for. The tests of
 * `ScanRun` replace the clock behind `performance.now()` and move it by hand, so that pauses of a
 * second cost no time. Promises still run for real and have to be awaited.
 */
import { expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { ScanAdaptor } from '../../components/scan/ScanAdaptor';
import { BARCODE_READS_BOTH, scanOptions } from '../../components/scan/scanOptions';
import { boxInView } from '../../platform/boxInView';
import { chosenCode } from './chosenCode';
import { codeTypes } from './codeTypes';
import { ScanRun } from './ScanRun';

const frame = { x: 40, y: 100, width: 200, height: 100 };

// The frame reaches from 40 to 240 across and from 100 to 200 down, edges included. A box at y 181
// with height 20 ends at 201 and is out by one.
test.each([
  ['at its very edge', { x: 40, y: 100, width: 200, height: 100 }, true],
  ['one point too far left', { x: 39, y: 120, width: 50, height: 20 }, false],
  ['one point too far down', { x: 60, y: 181, width: 50, height: 20 }, false],
  ['in a place that the device does not tell', undefined, true],
])('inside the frame counts a code %s', (_where, box, counts) => {
  // Comes first in the list but lies outside the frame: with a frame it must be passed over,
  // without one it wins.
  const beside = { value: 'beside', box: { x: 0, y: 0, width: 30, height: 30 } };
  const codes = [beside, { value: 'held', box }];
  expect(chosenCode(codes, frame)?.value).toBe(counts ? 'held' : undefined);
  expect(chosenCode(codes)?.value).toBe('beside');
});

// The film fills the view and what juts out is cut off evenly. On the phone the scale is the
// larger of 360/720 and 800/1280, so 0.625: the film becomes 450 wide and loses 45 on each side.
// The box's x of 288 turns into 288 * 0.625 - 45 = 135.
test.each([
  ['on a phone', { width: 720, height: 1280 }, { width: 360, height: 800 }, [135, 300, 90, 200]],
  [
    'on a tablet',
    { width: 1280, height: 720 },
    { width: 1280, height: 800 },
    [497.8, 300, 284.4, 200],
  ],
])('a code in the middle of the film is in the middle of the view %s', (_on, film, view, place) => {
  const { width, height } = film;
  const box = { x: width * 0.4, y: height * 0.375, width: width * 0.2, height: height * 0.25 };
  const { x, y, ...size } = boxInView(box, film, view);
  const [left, top, wide, high] = [x, y, size.width, size.height];
  expect([left, top, wide, high].map((value) => Math.round(value * 10) / 10)).toEqual(place);
});

test('one label is taken once, and the camera waits until a problem was read', async () => {
  // Only this clock is faked; the run reads no other.
  vi.useFakeTimers({ toFake: ['performance'] });
  const taken: string[] = [];
  const adaptor = new ScanAdaptor('barcode');
  adaptor.setResultCb(async (code) => {
    if (code === 'sold out') throw new Error('库存不足');
    taken.push(code);
    return code !== 'last';
  });
  const run = new ScanRun(adaptor);
  const see = async (value: string) => {
    run.see([{ value }]);
    // Finds nothing and so hands nothing on, but it queues behind whatever `see` has started. Once
    // it is through, that code is done and the camera's pause has begun.
    await run.take(async () => undefined);
  };
  run.see([{ value: 'A' }]);
  await see('A');
  await see('A');
  // A slow device looks seldom.
  for (const pauseMs of [900, 900, 3000, 900]) {
    // Even after 3000 ms the label is still the same piece: a look that finds it renews its time
    // before its age is checked.
    vi.advanceTimersByTime(pauseMs);
    await see('A');
  }
  expect(taken).toEqual(['A']);
  vi.advanceTimersByTime(1001);
  // An empty look more than a second after the last sight makes the run forget the label, so the
  // next sight is a new piece.
  run.see([]);
  await see('A');
  expect(taken.splice(1)).toEqual(['A']);
  vi.advanceTimersByTime(1001);
  await see('sold out');
  expect(run.problem).toBe('库存不足');
  vi.advanceTimersByTime(1001);
  // Dropped, since the problem still stands; B is missing from the list below.
  await see('B');
  // A scanner has been pulled on purpose.
  await Promise.all([run.read('C'), run.read('D')]);
  // A code that goes through clears the problem, even without `goOn`.
  expect(run.problem).toBe('');
  expect(taken).toEqual(['A', 'C', 'D']);
  run.goOn();
  await see('last');
  // The callback answered false for 'last', which ends the run: E is no longer handed on.
  await run.read('E');
  expect(taken).toEqual(['A', 'C', 'D', 'last']);
  vi.useRealTimers();
});

test('a label that goes while its code is looked up counts again when it comes back', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const taken: string[] = [];
  const adaptor = new ScanAdaptor('barcode');
  adaptor.setResultCb(async (code) => {
    // The lookup takes 700 ms. With the 400 ms below, the label was last seen 1100 ms ago when the
    // empty look comes, so it is forgotten. Counted from the end of the lookup it would be just
    // 400, and the next piece would pass for the same label.
    vi.advanceTimersByTime(700);
    taken.push(code);
    return true;
  });
  const run = new ScanRun(adaptor);
  for (let piece = 0; piece < 3; piece += 1) {
    run.see([{ value: 'A' }]);
    await run.take(async () => undefined);
    // Devices tell only once that nothing is there any more.
    vi.advanceTimersByTime(400);
    run.see([]);
    vi.advanceTimersByTime(3000);
  }
  expect(taken).toEqual(['A', 'A', 'A']);
  vi.useRealTimers();
});

test('whoever leaves in the middle still hears which code came to nothing', async () => {
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const adaptor = new ScanAdaptor('barcode');
  adaptor.setResultCb(async (code) => {
    throw new Error(code);
  });
  const run = new ScanRun(adaptor);
  // Fails while the page is open, so it becomes the run's `problem` and must not raise an alert.
  await run.read('shown on the page');
  const last = run.read('sold out');
  // Called before the second code has failed: its message can no longer go to the page and goes to
  // the alert.
  run.leave();
  await last;
  expect(alert).toHaveBeenCalledExactlyOnceWith('sold out');
});

test('a scan for bar codes reads QR codes too, once the user wants that', async () => {
  const adaptor = new ScanAdaptor('barcode');
  await adaptor.initSetup();
  expect(codeTypes(adaptor)).not.toContain('qr');
  await scanOptions.set(BARCODE_READS_BOTH, true);
  // The option is read during setup, so a change counts only after another one.
  await adaptor.initSetup();
  expect(codeTypes(adaptor)).toEqual(expect.arrayContaining(['qr', 'ean13']));
});
