import { login } from './login';
import { expect, test } from './shop';

test('the owner asks how the week was, stops an answer, and finds all of it again', async ({
  page,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await login(page);
  await button('快捷功能').click();
  await button('Tenlo').click();
  await page.getByText('本周销售怎么样？').click();
  await expect(page.getByRole('columnheader', { name: '销售额' }).first()).toBeVisible();
  await expect(button('复制')).toBeVisible();
  const answer = await page.getByText(/^本周（/).textContent();
  // However long the answer is, the end of it and the next question are at hand.
  await expect(page.getByText('哪些货品滞销了？')).toBeInViewport();
  await expect(page.getByPlaceholder('问问店里的生意')).toBeInViewport();

  await page.getByPlaceholder('问问店里的生意').fill('近30天什么卖得最好？');
  await button('发送').click();
  await button('停止回答').click();
  await page.getByPlaceholder('问问店里的生意').fill('天气怎么样？');
  await page.keyboard.press('Enter');
  await expect(page.getByPlaceholder('问问店里的生意')).toBeFocused();
  await expect(page.getByText(/没有接入文本服务/)).toBeVisible();

  await page.reload();
  await button('快捷功能').click();
  await button('Tenlo').click();
  await expect(page.getByText(answer as string)).toBeVisible();
  await button('历史会话').click();
  await expect(button('打开会话本周销售怎么样？')).toBeVisible();
});
