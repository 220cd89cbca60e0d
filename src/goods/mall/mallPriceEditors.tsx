import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MallPriceEditStore } from './MallPriceEditStore';
import { MallPriceForm } from './MallPriceForm';
import type { MallPriceModel } from './MallPriceModel';
import { NewMallPriceEditStore } from './NewMallPriceEditStore';

/** Edits the mall price that holds for all goods of the shop. */
export function NewMallPriceEditScreen(props: ScreenProps) {
  const [store] = useState(() => new NewMallPriceEditStore());
  return <MallPriceForm {...props} store={store} title={t('mallPrice')} />;
}

interface Params {
  price: MallPriceModel;
  onSaved: () => void;
}

/** Edits one of several mall prices. */
export function MallPriceEditScreen(props: ScreenProps<Params>) {
  const { price, onSaved } = props.route.params;
  const [store] = useState(() => new MallPriceEditStore(price));
  return (
    <MallPriceForm
      {...(props as ScreenProps)}
      {...{ store, onSaved }}
      title={price.mallPriceTypeName || t('mallPrice')}
    />
  );
}
