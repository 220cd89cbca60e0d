import { endEntries } from '../bill/editorPage/endEntries';
import { mayReturnSoMuch, warnOfLines } from '../bill/editorPage/returnWarning';
import { takePickedGoods } from '../bill/editorPage/takePickedGoods';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/texts/i18n';
import type { KZError } from '../net/KZError';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

/** Why a chain doesn't take the goods back, as the server numbers it. */
const REFUSED = { mixed: -4000, styles: -4001, goods: -4002 } as const;

type Step = (editor: PurchaseEditorSession) => Promise<boolean>;

interface Choice {
  text: string;
  /** Answers whether the bill goes on. */
  run(): boolean;
}

/** Offers what can be taken off the bill; giving up leaves it as it is. */
function choose(message: string, choices: Choice[]) {
  return new Promise<boolean>((resolve) => {
    const stop = () => resolve(false);
    const buttons = choices.map(({ text, run }) => ({ text, onPress: () => resolve(run()) }));
    AppAlert.alert(t('hint'), message, [{ text: t('cancel'), onPress: stop }, ...buttons], {
      onSuppressed: stop,
    });
  });
}

function removalOf({ store }: PurchaseEditorSession, reply: KZError['extErrorInfo']): Choice[] {
  const { tenantSpuIds, skuInfos } = reply?.data ?? {};
  const remove = (run: () => void) => ({
    text: t('remove'),
    run() {
      run();
      return false;
    },
  });
  if (reply?.subCode === REFUSED.mixed) {
    return [
      { ...remove(() => store.removePurchasedGoods()), text: t('removePurchasedGoods') },
      {
        text: t('removeReturnedGoods'),
        run() {
          store.removeReturnedGoods();
          return store.details.size > 0;
        },
      },
    ];
  }
  if (reply?.subCode === REFUSED.styles && tenantSpuIds) {
    return [remove(() => store.removeQuilloGoods(String(tenantSpuIds).split(',')))];
  }
  if (reply?.subCode === REFUSED.goods && skuInfos) {
    return [remove(() => store.removeNotAssociatedGoods(JSON.parse(skuInfos)))];
  }
  return [];
}

/** A chain may refuse goods that it didn't deliver. */
const checkChainRule: Step = async (editor) => {
  try {
    const { isUntold } = await withLoading(() =>
      editor.store.checkChainPurRefundVerify(editor.isReadOnly),
    );
    if (!isUntold) return true;
    return warnOfLines(t('returnIsUntold', { page: t('chainStockIn') }), [], true);
  } catch (error) {
    const { message, extErrorInfo } = error as KZError;
    const choices = removalOf(editor, extErrorInfo);
    if (choices.length) return choose(message, choices);
    showError(error);
    return false;
  }
};

const STEPS: Step[] = [
  async ({ store }) => {
    await withLoading(() => store.returnPrices.settle());
    return true;
  },
  checkChainRule,
  ({ store }) => mayReturnSoMuch(store),
  (editor) => editor.isDateMeant(),
];

/** The editors whose bill is just being checked or saved. */
const busy = new WeakSet<PurchaseEditorSession>();

async function confirm(editor: PurchaseEditorSession) {
  const { store, navigation } = editor;
  await endEntries(editor);
  // The user may have left meanwhile, or been logged out.
  if (!(await takePickedGoods(store)) || !navigation.isFocused()) return;
  if (!store.details.size) {
    AppAlert.alert(t('goodsNotNull'));
    return;
  }
  for (const step of STEPS) {
    if (!(await step(editor)) || !navigation.isFocused()) return;
  }
  await editor.openPayment();
}

/** Checks a purchase and goes on to its payment, or saves it: once, however often it is pressed. */
export async function confirmPurchase(editor: PurchaseEditorSession) {
  if (busy.has(editor)) return;
  busy.add(editor);
  try {
    await confirm(editor);
  } catch (error) {
    showError(error);
  } finally {
    busy.delete(editor);
  }
}
