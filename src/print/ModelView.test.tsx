// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test } from 'vitest';
import { OverlayHost } from '../platform/overlay';
import { chooseTemplate } from './ModelView';
import type { TemplateSection } from './Print3TemplateManager';

const sections = [
  {
    title: '小票',
    data: [
      { id: 1, name: '收银台' },
      { id: 2, name: '仓库' },
    ],
  },
] as TemplateSection[];

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

afterEach(cleanup);

test.each([
  ['chosen', () => fireEvent.click(screen.getByText('仓库')), 2],
  ['given up by Back', () => fireEvent.keyDown(window, { key: 'Escape' }), undefined],
])('a printer is %s', async (_how, answer, id) => {
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
  const chosen = chooseTemplate(sections);
  await screen.findByText('仓库');
  answer();
  expect((await chosen)?.id).toBe(id);
});
