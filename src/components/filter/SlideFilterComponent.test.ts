import { expect, test, vi } from 'vitest';
import { FilterType } from './FilterType';
import { SlideFilterComponent } from './SlideFilterComponent';
import type { SlideFilterItem } from './SlideFilterItem';

vi.mock('react-native-keyboard-controller', () => ({}));
vi.mock('react-native-safe-area-context', () => ({}));

const brand: SlideFilterItem = { key: 'brand', title: '品牌', filterType: FilterType.DropDownType };

function openPanel() {
  const opened = vi.fn();
  const navigation = { navigate: opened, goBack: () => undefined };
  const panel = new SlideFilterComponent({ dataSource: [brand], navigation });
  let answer = (_options: { key: number; title: string }[]) => {};
  panel.slideFilterStore.lazyLoadOptions = {
    brand: () => new Promise((resolve) => (answer = resolve)),
  };
  const route = { ...navigation, isFocused: () => true };
  panel.handleOpened(route);
  return { panel, route, opened, answer: () => answer([{ key: 1, title: 'Nova' }]) };
}

test('the page of a filter opens once its choices are there', async () => {
  const { panel, opened, answer } = openPanel();
  const jump = panel.jumpToFilterPage(brand);
  answer();
  await jump;
  expect(opened.mock.lastCall?.[0]).toBe('SlideFilterChooseScreen');
});

test('it doesn’t open any more when the user has closed the panel', async () => {
  const { panel, route, opened, answer } = openPanel();
  const jump = panel.jumpToFilterPage(brand);
  panel.handleClosed(route);
  answer();
  await jump;
  expect(opened).not.toHaveBeenCalled();
});
