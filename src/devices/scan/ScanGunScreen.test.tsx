// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanGunScreen } from './ScanGunScreen';
import { ScanRun } from './ScanRun';

// Plays a scanner that types a code and ends it with Enter.
test('a code can be read at once, and after it the next one', async () => {
  const codes: string[] = [];
  const adaptor = new ScanAdaptor('barcode');
  // `push` returns the new length, so this is true each time and the run stays open for the next
  // code.
  adaptor.setResultCb((code) => codes.push(code) > 0);
  render(<ScanGunScreen run={new ScanRun(adaptor)} adaptor={adaptor} isCameraMissing={false} />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  expect(document.activeElement).toBe(field);
  fireEvent.change(field, { target: { value: ' 6901 ' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  // A field that is left is left with the next timer.
  await new Promise((resolve) => setTimeout(resolve));
  // The spaces around the code are gone, and the emptied field has kept the focus, so a second
  // code could follow without a tap.
  expect(codes).toEqual(['6901']);
  expect(field.value).toBe('');
  expect(document.activeElement).toBe(field);
});
