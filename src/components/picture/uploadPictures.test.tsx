// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { UploadSvc } from '../../net/UploadSvc';
import { imagePicker } from '../../platform/imagePicker';
import { OverlayHost } from '../../platform/overlay';
import { uploadPictures } from './uploadPictures';

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test('a picture that can’t be stored takes none of the others along, and is told', async () => {
  stores.commonStore = new CommonStore();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
  vi.spyOn(imagePicker, 'openPickerForSeveral').mockResolvedValue(['1', '2', '3']);
  vi.spyOn(UploadSvc, 'uploadPicture').mockImplementation(async (file) => {
    if (file === '2') throw new Error('断网');
    return `stored ${file}`;
  });
  const stored = uploadPictures({ maxFiles: 3 });
  fireEvent.click(await screen.findByText('从相册选择'));
  expect(await stored).toEqual(['stored 1', 'stored 3']);
  expect(await screen.findByText('断网')).toBeTruthy();
});
