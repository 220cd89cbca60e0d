/*
 * Lets a shop choose what its card shows and which messages go with it. The two groups of switches
 * keep their state in different places: the display flags are a local copy that reaches the
 * template only on saving, while the parameters are changed in the store at once. Both set the
 * same touched mark, by which the editor page knows of changes. The page loads the parameters,
 * then offers saving through one function for both groups.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { tellUnreached } from '../../core/market/tellUnreached';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CareEditorPage } from '../care/CareEditorPage';
import { SHOWN_ON_CARD, shownOnCard } from './cardRules';
import type { VIPCardStore } from './VIPCardStore';

const HELP = 'MTc4';

const PARAMS = [
  ['vipCardHideBillPics', 'showBillPics'],
  ['vipSendRechargeMsg', 'sendRechargeMsg'],
  ['vipSendSalesBillMsg', 'sendSalesBillMsg'],
] as const;

/** What the card shows its holder in WeChat. */
export const VipCardSettingScreen = observer(function VipCardSettingScreen(
  props: ScreenProps<{ store: VIPCardStore }>,
) {
  const { store } = props.route.params;
  const theme = useTheme();
  const heading = { ...texts(theme).note, marginVertical: 10, marginHorizontal: 20 };
  // Copied once, when the screen mounts. A flag the template lacks counts as shown: a setting of {
  // showBal: 0 } gives 0 for showBal and 1 for the other four.
  const [flags, setFlags] = useState(() => shownOnCard(store.defaultTemplate.setting));
  const [isTouched, setTouched] = useState(false);
  const load = useCallback(() => store.getCusVipCardParams(), [store]);

  // The steps run one after another, and a failing one ends the row: the touched mark then stays,
  // so the page still counts as changed and can be saved again.
  async function save() {
    store.defaultTemplate.change({ setting: flags });
    await store.saveTemplate(store.defaultTemplate);
    await store.saveVipCardParams();
    await store.renew();
    setTouched(false);
  }

  // Without this right the switches still move, but fault() returns a text instead of undefined.
  const mayEdit = PermissionSvc.hasPermission(Features.appMarket.editVipCard);
  return (
    <CareEditorPage
      {...props}
      title={t('wechatCardSet')}
      isReady={store.hasParams}
      load={load}
      hasChanges={() => isTouched}
      fault={() => (mayEdit ? undefined : t('noPreToChange'))}
      save={save}
    >
      <Text style={heading}>{t('cardShows')}</Text>
      {SHOWN_ON_CARD.map((name) => (
        <FormSwitchCell
          key={name}
          title={t(name)}
          value={flags[name] === 1}
          onValueChange={(isOn) => {
            setFlags({ ...flags, [name]: isOn ? 1 : 0 });
            setTouched(true);
          }}
        />
      ))}
      {hasMakerPages() && (
        <FormEditorCell title={t('lookHelpDoc')} onPress={() => openHelpDoc(HELP)} />
      )}
      <Text style={heading}>{t('cardMessages')}</Text>
      {PARAMS.map(([name, title]) => (
        <FormSwitchCell
          key={name}
          title={t(title)}
          value={store[name]}
          onValueChange={(isOn) => {
            // Only switching a message on is held back. Returning before setParam leaves the
            // store's value, and so the switch, as it was.
            if (isOn && name !== 'vipCardHideBillPics' && tellUnreached('sms')) return;
            store.setParam(name, isOn);
            setTouched(true);
          }}
        />
      ))}
      <Text style={heading}>{t('cardMessagesHint')}</Text>
    </CareEditorPage>
  );
});
