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

test('who goes back from the page of a filter is in the panel again, with what he had entered', async () => {
  const { panel, opened, answer } = openPanel();
  const listeners = new Set<() => void>();
  Object.assign(panel.props.navigation, {
    addListener(_event: string, listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  });
  panel.slideFilterStore.setResult('brand', { key: 2, name: 'Alba' });
  const jump = panel.jumpToFilterPage(brand);
  answer();
  await jump;
  await vi.waitFor(() => expect(listeners.size).toBe(1));
  for (const listener of listeners) listener();
  await vi.waitFor(() => expect(opened.mock.lastCall?.[0]).toBe('SideModalScreen'));
  expect(panel.slideFilterStore.confirm()).toEqual({ brand: 2 });
  expect(listeners.size).toBe(0);
});
