// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { stores } from '../../../core/stores';
import { navigationRef } from '../../../navigation/navigationRef';
import { SavedGoodsRow } from './SavedGoodsRow';

test('a tap on the picture of saved goods opens all their pictures, and not the row', () => {
  stores.commonStore = { docURL: 'https://shop/' } as typeof stores.commonStore;
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue(undefined);
  const onPress = vi.fn();
  const line = { dresName: '衬衫', dresCode: 'A1', docId: '7,8' };
  render(<SavedGoodsRow line={line as never} figure="3" onPress={onPress} />);
  fireEvent.click(screen.getByLabelText('查看图片'));
  const photos = [7, 8].map((id) => `https://shop/doc/stream/${id}!org`);
  expect(navigate).toHaveBeenCalledWith('NewImageBrowerScreen', { photos });
  expect(onPress).not.toHaveBeenCalled();
});
