// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { TipModal } from '../../components/popup/TipModal';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CheckPlanSums } from './CheckPlanSums';

test('a sum is shown whole when it is tapped', () => {
  stores.goodPropsStore = { defUnit: '件' } as never;
  const show = vi.spyOn(TipModal, 'show').mockReturnValue();
  const sumInfo = { totalNum: 1234567, profitNum: 3, lossNum: undefined };
  render(<CheckPlanSums store={{ sumInfo, isUnknown: false } as never} />);
  fireEvent.click(screen.getByText('1,234,567件'));
  expect(show).toHaveBeenCalledExactlyOnceWith({
    title: t('checkNumTitle'),
    contentText: '1,234,567件',
    contentHeight: 120,
  });
});
