/*
 * Shows the number, upstream and quantity of a request that has just been saved. From here the
 * header button rebuilds the navigation stack to end at the request's details, and the footer
 * button starts another request, in the duo scene if there is one to reset and otherwise by going
 * back to the editor.
 */
import { CommonActions } from '@react-navigation/native';
import { ScrollView } from 'react-native';
import { BillSuccessView } from '../../bill/success/BillSuccessView';
import { billInfo } from '../../bill/success/billInfo';
import { SavedInfo } from '../../bill/success/SavedInfo';
import { FormFooter } from '../../components/form/FormFooter';
import { t } from '../../core/texts/i18n';
import { DuoBillSceneSuccessActions } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { resetDuoSceneForNewBill } from '../../duo/resetDuoSceneForNewBill';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Params {
  id: number;
  billNo: string;
  totalNum: number;
  upstream?: string;
  duoBillEditorRouteKey: string;
}

/** Says that the upstream has been asked, and leads to the bill or to the next one. */
export function AskGoodsSuccessScreen({ navigation, route }: ScreenProps<Params>) {
  const { id, billNo, totalNum, upstream, duoBillEditorRouteKey } = route.params;
  const rows = [
    billInfo(t('billNo'), billNo),
    billInfo(t('upstream'), upstream),
    billInfo(t('quantityDemanded'), totalNum),
  ];

  /** The editor is done with: the way back leads to where it was opened. */
  function showBill() {
    navigation.dispatch((state) => {
      const editor = state.routes.findIndex(({ key }) => key === duoBillEditorRouteKey);
      // Everything from the editor upwards is cut off. With list, editor and this screen on the
      // stack, the editor is at 1, so the list alone remains and the details go on top of it. If
      // the editor isn't found, the routes below the current index are kept.
      const beneath = state.routes.slice(0, editor < 0 ? state.index : editor);
      const routes = [...beneath, { name: 'ChainAskGoodsDetailsScreen', params: { id } }];
      // The index has to point at the last route, since the shortened stack may no longer reach
      // the old one.
      return CommonActions.reset({ ...state, routes, index: routes.length - 1 } as never);
    });
  }

  /** The editor has emptied itself, and still has the same upstream. */
  function askAgain() {
    // A true result means the duo scene has dealt with it, and navigating as well would be one
    // step too many.
    if (resetDuoSceneForNewBill({ navigation, route })) return;
    NavigationUtl.goBackTo('ChainAskGoodsScreen', navigation);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('demandRequisition')}
        navigationLeftItem={null}
        navigationRightItem={t('viewAsk')}
        onRightClickHandler={showBill}
      />
      <DuoContentSafeAreaView>
        <ScrollView>
          <BillSuccessView title={t('askForGoodsSuccess')} />
          <SavedInfo rows={rows} />
        </ScrollView>
        <DuoBillSceneSuccessActions navigation={navigation}>
          {({ guard }) => (
            <FormFooter text={t('billAgain')} onPress={guard('billAgain', askAgain)} />
          )}
        </DuoBillSceneSuccessActions>
      </DuoContentSafeAreaView>
    </Page>
  );
}
