// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { SearchBar } from './SearchBar';

const searched: string[] = [];

function List() {
  const [text, setText] = useState('');
  return (
    <SearchBar value={text} onChangeText={setText} onSubmitSearch={(word) => searched.push(word)} />
  );
}

afterEach(cleanup);

test('a list is searched when the text is finished, and whole again when it is cleared', () => {
  render(<List />);
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: '风衣' } });
  expect(searched).toEqual([]);
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.click(screen.getByLabelText('清空'));
  expect(searched).toEqual(['风衣', '']);
});
