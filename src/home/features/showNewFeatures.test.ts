import { beforeEach, expect, test, vi } from 'vitest';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppStorage } from '../../core/AppStorage';
import { NEWS_SEEN, newFeatures } from '../../core/parameters/newFeatures';
import { updateLanguage } from '../../core/texts/i18n';
import { showNewFeatures } from './showNewFeatures';

const navigate = vi.fn();
const home = { navigate, isFocused: () => true } as never;
const isLandscape = vi.spyOn(ScreenScale, 'isLandscape').mockReturnValue(false);

beforeEach(async () => {
  navigate.mockReset();
  await AppStorage.remove(NEWS_SEEN);
});

test('an update tells its news once, in a language and at an angle in which they can be read', async () => {
  await updateLanguage('en');
  await showNewFeatures(home);
  await updateLanguage('zh-Hans-CN');
  isLandscape.mockReturnValueOnce(true);
  await showNewFeatures(home);
  expect(navigate).not.toHaveBeenCalled();
  await showNewFeatures(home);
  await showNewFeatures(home);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('NewFeatureScreen');
});

test('a device that begins with this version hears no news', async () => {
  await AppStorage.save({ ...NEWS_SEEN, data: newFeatures.version });
  await showNewFeatures(home);
  expect(navigate).not.toHaveBeenCalled();
});
