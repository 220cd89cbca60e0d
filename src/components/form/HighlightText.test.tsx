// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { TextUtl } from '../../core/texts/TextUtl';
import { HighlightText } from './HighlightText';

beforeAll(() => TextUtl.loadPinyin());

test.each([
  ['the letters that were typed', '广州', '广州'],
  ['the part of a name whose pinyin was typed', 'shahe', '沙河'],
])('%s stand out', (_what, keyword, found) => {
  render(<HighlightText text="广州沙河制衣" keyword={keyword} isName />);
  // What stands out is an element of its own.
  expect(screen.getByText(found).textContent).toBe(found);
  cleanup();
});
