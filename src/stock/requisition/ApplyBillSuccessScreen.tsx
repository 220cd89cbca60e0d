import { useEffect } from 'react';
import { ScrollView } from 'react-native';
import { BillSuccessView } from '../../bill/success/BillSuccessView';
import { SavedInfo } from '../../bill/success/SavedInfo';
import { FormFooter } from '../../components/form/FormFooter';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoBillSceneSuccessActions } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { resetDuoSceneForNewBill } from '../../duo/resetDuoSceneForNewBill';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { backPress } from '../../platform/backPress';
import {
  type ApplySuccessData,
  ApplySuccessType,
  applySuccess,
  leaveAfterApply,
} from './applySuccess';

interface Params {
  duoBillEditorRouteKey?: string;
  type?: ApplySuccessType;
  data?: ApplySuccessData;
}

/** Confirms what was asked for or sent, and leads back to where it began. */
export function ApplyBillSuccessScreen({ navigation, route }: ScreenProps<Params>) {
  const { type = ApplySuccessType.Bill, data = {} } = route.params ?? {};
  const { title, rows } = applySuccess(type, data);

  // The page beneath is done with: nobody may come back to it.
  useEffect(() => backPress.subscribe(() => navigation.isFocused()), [navigation]);

  const back = () => leaveAfterApply(navigation, type, data.isEdit);

  function billAgain() {
    if (!resetDuoSceneForNewBill({ navigation, route })) {
      NavigationUtl.goBackTo('ApplyGooodsEditor', navigation);
    }
    EventBus.emit(EventTypes.BILL_AGAIN, true);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationLeftItem={null}
        navigationRightItems={[t(type === ApplySuccessType.Move ? 'back' : 'backHistory')]}
        onRightItemsClickHandler={back}
      />
      <DuoContentSafeAreaView>
        <ScrollView>
          <BillSuccessView title={title} />
          <SavedInfo rows={rows} />
        </ScrollView>
        {type === ApplySuccessType.Bill && !data.isEdit ? (
          <DuoBillSceneSuccessActions navigation={navigation}>
            {({ guard }) => (
              <FormFooter text={t('billAgain')} onPress={guard('billAgain', billAgain)} />
            )}
          </DuoBillSceneSuccessActions>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
}
