import type { Page } from '@playwright/test';
import { records } from '../server/core/records/record';
import { login } from './login';
import { navigationOf } from './navigationOf';
import { expect, test } from './shop';

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** The smallest side of what a finger surely hits, in points. */
const FINGER = 44;

/**
 * Texts that can't be read on their ground, and buttons that a finger misses, among all that is in sight;
 * pages that can slip out of their place.
 */
const faults = (page: Page, finger: number) =>
  page.evaluate((finger) => {
    type Color = [red: number, green: number, blue: number, alpha: number];
    const colorsIn = (css: string) =>
      [...css.matchAll(/rgba?\(([^)]+)\)/g)].map(([, parts]) => {
        const [red, green, blue, alpha = 1] = parts.split(',').map(Number);
        return [red, green, blue, alpha] as Color;
      });
    const over = (top: Color, ground: Color) =>
      top.map((part, at) => (at < 3 ? part * top[3] + ground[at] * (1 - top[3]) : 1)) as Color;
    const brightness = (color: Color) => {
      const [red, green, blue] = color
        .map((part) => part / 255)
        .map((part) => (part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    };
    const contrast = (...pair: [Color, Color]) => {
      const [light, dark] = pair.map(brightness).sort((a, b) => b - a);
      return (light + 0.05) / (dark + 0.05);
    };
    /** What lies below the middle of a text; each colour of a gradient counts. Nothing for a picture. */
    const groundsOf = (element: Element, x: number, y: number): Color[] => {
      const veils: Color[] = [];
      const stack = document.elementsFromPoint(x, y);
      for (const layer of stack.slice(stack.indexOf(element))) {
        const { backgroundColor, backgroundImage } = getComputedStyle(layer);
        if (layer.tagName === 'IMG' || backgroundImage.startsWith('url')) return [];
        const found = colorsIn(
          backgroundImage.startsWith('none') ? backgroundColor : backgroundImage,
        );
        if (found.every(([, , , alpha]) => alpha === 1))
          return found.map((ground) =>
            veils.reduceRight((below, veil) => over(veil, below), ground),
          );
        veils.push(found[0]);
      }
      return [];
    };
    const isFaded = (element: Element | null): boolean =>
      Boolean(element) &&
      (Number(getComputedStyle(element as Element).opacity) < 1 ||
        isFaded((element as Element).parentElement));
    const middle = (element: Element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      return [left + width / 2, top + height / 2] as const;
    };
    const isOnTop = (element: Element, x: number, y: number) => {
      const above = document.elementFromPoint(x, y);
      return Boolean(above && (element.contains(above) || above.contains(element)));
    };

    const listOf = (element: Element | null): Element | null =>
      element && /auto|scroll/.test(getComputedStyle(element).overflowY)
        ? element
        : element && listOf(element.parentElement);

    const pale = [...document.querySelectorAll('*')].flatMap((element) => {
      const hasText = [...element.childNodes].some(
        (node) => node.nodeType === Node.TEXT_NODE && node.textContent?.trim(),
      );
      const [x, y] = middle(element);
      // A disabled button is faded, and an icon is no text.
      if (!hasText || element.ariaHidden || !isOnTop(element, x, y) || isFaded(element)) return [];
      const { color, fontSize, fontWeight } = getComputedStyle(element);
      const size = Number.parseFloat(fontSize);
      const isLarge = size >= 24 || (size >= 18.5 && Number(fontWeight) >= 600);
      const [text] = colorsIn(color);
      const worst = Math.min(
        ...groundsOf(element, x, y).map((ground) => contrast(over(text, ground), ground)),
      );
      return worst < (isLarge ? 3 : 4.5)
        ? [`${worst.toFixed(1)}:1 ${element.textContent?.slice(0, 30)}`]
        : [];
    });

    const small = [
      ...document.querySelectorAll(
        '[role=button],[role=tab],[role=search],input:not([type=checkbox])',
      ),
    ].flatMap((element) => {
      // Nobody presses the tab that he is on.
      if (element.role === 'tab' && element.ariaDisabled === 'true') return [];
      const [x, y] = middle(element);
      const { top, bottom } = element.getBoundingClientRect();
      // What lies half below a bar, or at the edge of its list, is whole when it is scrolled from there.
      if (![top + 2, y, bottom - 2].every((at) => isOnTop(element, x, at))) return [];
      const list = listOf(element)?.getBoundingClientRect();
      if (list && (y - finger / 2 < list.top || y + finger / 2 > list.bottom)) return [];
      // A row that opens wherever it is pressed has a name that does the same.
      const row = element.parentElement?.closest('[tabindex="-1"]');
      const target = row?.querySelector('[role=button]') === element ? row : element;
      const reach = (dx: number, dy: number) => {
        let far = 0;
        while (far < finger) {
          const hit = document.elementFromPoint(x + dx * far, y + dy * far);
          // The window ends there, and with it what a finger could miss.
          if (!hit) return finger;
          if (!target.contains(hit)) break;
          far += 1;
        }
        return far;
      };
      const sides = [reach(1, 0) + reach(-1, 0), reach(0, 1) + reach(0, -1)];
      const name = element.ariaLabel || element.textContent || element.getAttribute('placeholder');
      return Math.min(...sides) < finger ? [`${sides.join(' x ')} ${name?.slice(0, 30)}`] : [];
    });

    // A browser scrolls there when something takes the focus, and nobody can scroll back.
    const loose = [...document.querySelectorAll('*')].flatMap((element) => {
      const { clientHeight, scrollHeight } = element;
      const isPage = clientHeight > innerHeight / 2 && scrollHeight > clientHeight;
      const isLoose = isPage && getComputedStyle(element).overflowY === 'hidden';
      return isLoose
        ? [`${scrollHeight - clientHeight} points hang over the edge of the page`]
        : [];
    });
    return [...new Set([...pale, ...small, ...loose])];
  }, finger);

test('on the main pages every text can be read and every button be hit, in both themes', async ({
  page,
}) => {
  await login(page);
  const found: string[] = [];
  const look = async (name: string) => {
    for (const colorScheme of ['light', 'dark'] as const) {
      await page.emulateMedia({ colorScheme });
      found.push(
        ...(await faults(page, FINGER)).map((fault) => `${name}, ${colorScheme}: ${fault}`),
      );
    }
  };
  const visit = async (name: string) => {
    await button(page, name).last().click();
    await expect(button(page, '返回').last()).toBeVisible();
    await expect(page.getByRole('progressbar').filter({ visible: true })).toHaveCount(0);
    await look(name);
  };
  const back = () => button(page, '返回').last().click();
  await page.getByText('同步完成').waitFor({ state: 'hidden' });
  await look('首页');
  for (const name of ['销售', '客户', '货品', '进货', '新增 客户']) {
    await visit(name);
    await back();
  }
  await visit('新增 销售');
  await visit('选择货品');
  await page.getByText('牛津纺衬衫').filter({ visible: true }).first().click();
  await expect(page.getByRole('heading', { name: '录入数量' })).toBeVisible();
  await look('录入数量');
  await back();
  await back();
  await back();
  await page.getByRole('tab', { name: '经营日记' }).click();
  await visit('货品分析');
  await back();
  await look('经营日记');
  await page.getByRole('tab', { name: '营销' }).click();
  await visit('会员等级');
  await back();
  await look('营销');
  await button(page, '店铺菜单').click();
  await visit('设置');
  const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const [{ id: goodsId }] = records('dres_style', { flag: 1, servFlag: 0 }, boss);
  for (const [route, shown] of [
    ['GoodsDetailsScreen', '更多'],
    ['GetGoodsScreenV3', '查货'],
    ['PrintIndexScreen', '更多'],
    ['IncomeExpensesScreen', '上月'],
  ]) {
    const navigation = await navigationOf(page);
    await navigation.evaluate(
      (to, [name, id]) => to.navigate(name, { goodsId: id }),
      [route, String(goodsId)],
    );
    await expect(button(page, shown).last()).toBeVisible();
    await look(route);
    await back();
  }
  expect(found).toEqual([]);
});
