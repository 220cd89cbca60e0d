// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { standardTemplate } from '../../../server/print/labels';
import { stores } from '../../core/stores';
import { OverlayHost } from '../../platform/overlay';
import { GoodsCodeTemplateRow } from './GoodsCodeTemplateRow';
import { labelPictures } from './labelPictures';
import { labelText } from './labelText';

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test('a template’s label is shown dot by dot, so that a scanner reads its code', async () => {
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(390);
  fireEvent(window, new Event('resize'));
  stores.commonStore = { userId: 7 } as unknown as typeof stores.commonStore;
  const size = { width: 40, high: 30 };
  const [picture] = labelPictures(labelText({ texts: [], barcode: '1234567890', count: 1 }, size));
  const item = { ...standardTemplate(), ...size, id: 1, name: '吊牌', defaultFlag: 0, picture };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <GoodsCodeTemplateRow
        item={item as never}
        onStartUsing={() => {}}
        canStartUsing
        isUsing={false}
      />
      <OverlayHost />
    </SafeAreaProvider>,
  );
  fireEvent.click(screen.getByText('预览'));
  await screen.findByText('关闭');
  const pictures = [...document.querySelectorAll('svg')];
  expect(pictures.map((svg) => svg.getAttribute('width'))).toEqual(['150', '320']);
});
