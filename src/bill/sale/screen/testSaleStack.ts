import { expect, vi } from 'vitest';
import { AppAlert } from '../../../components/popup/AppAlert';
import type { SaleEditorParams } from './SaleEditor';
import { SaleEditorSession } from './SaleEditorSession';

const alert = vi.spyOn(AppAlert, 'alert').mockImplementation(() => undefined);

/** What the user was told and asked. */
export const told = () => alert.mock.calls.map(([title, message]) => message ?? title);

/** Presses a button of the last question, which is given. */
export async function answer(text: string) {
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const question = told().at(-1);
  const buttons = alert.mock.calls.at(-1)?.[2];
  alert.mockClear();
  buttons?.find((button) => button.text === text)?.onPress?.();
  return question;
}

/** The last question closes by itself, or was never shown. */
export async function leaveUnanswered() {
  await vi.waitFor(() => expect(alert).toHaveBeenCalled());
  const options = alert.mock.calls.at(-1)?.[3];
  alert.mockClear();
  options?.onSuppressed?.();
}

export const ready = (editor: SaleEditorSession) =>
  vi.waitFor(() => expect(editor.isReady).toBe(true), 5000);

/** A stack of screens whose topmost one is in front. */
export function openSaleStack(Editor = SaleEditorSession) {
  alert.mockClear();
  let routes: { key: string; name: string; params?: SaleEditorParams }[] = [];
  const editors: SaleEditorSession[] = [];
  const opened: [name: string, params: object][] = [];
  return {
    editors,
    opened,
    names: () => routes.map(({ key }) => key),
    params: () => routes.at(-1)?.params,
    async open(params?: SaleEditorParams) {
      const route = { key: `editor${editors.length + 1}`, name: 'SaleBillEditor', params };
      routes = [...routes, route];
      const navigation = {
        isFocused: () => routes.at(-1)?.key === route.key,
        getState: () => ({ routes }),
        addListener: () => () => undefined,
        navigate: (name: string, to: object) => opened.push([name, to]),
        replace: (name: string, to: object) => opened.push([name, to]),
        goBack() {
          routes = routes.filter(({ key }) => key !== route.key);
        },
        dispatch(change: (state: object) => { payload: { routes: typeof routes } }) {
          routes = change({ routes }).payload.routes;
        },
      };
      const editor = new Editor(navigation as never, route as never);
      editors.push(editor);
      const opening = editor.open();
      await Promise.race([opening, vi.waitFor(() => expect(alert).toHaveBeenCalled())]);
      return editor;
    },
    /** Another page lies over the editor. */
    cover(key: string) {
      routes = [...routes, { key, name: key }];
    },
    close() {
      for (const editor of editors) editor.close();
    },
    /** The application ends: nothing of it writes drafts or listens any more, and what it wrote stays. */
    end() {
      for (const editor of editors) editor.close(true);
    },
  };
}
