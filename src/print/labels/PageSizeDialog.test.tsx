// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import { Toast } from '../../components/popup/Toast';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { PageSizeDialog } from './PageSizeDialog';

const toast = vi.spyOn(Toast, 'show').mockReturnValue();

test('the size that was typed is there again the next time', () => {
  stores.commonStore = new CommonStore();
  const typed = observable({ width: '', high: '' });
  const onConfirm = vi.fn();
  const open = () => render(<PageSizeDialog typed={typed} onConfirm={onConfirm} />);
  const type = (field: string, value: string) =>
    fireEvent.change(screen.getByLabelText(field), { target: { value } });
  const confirm = () => fireEvent.click(screen.getByText('确定'));

  open();
  type('宽', '45');
  type('高', '0');
  confirm();
  expect(toast).toHaveBeenLastCalledWith('高度需要输入整数数值类型');
  type('高', '35');
  cleanup();

  open();
  confirm();
  expect(onConfirm.mock.calls).toEqual([[45, 35]]);
});
