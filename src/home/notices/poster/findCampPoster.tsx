/*
 * Finds out whether the owner is to see the course poster today and, if so, gives back a function
 * that shows it. The cheap checks come first: the role, then the stored day, and the server is
 * asked after both have passed. The picture is measured before the function is handed over, so the
 * window opens at its final size.
 */
import { StyleSheet, useWindowDimensions } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { PopupHost } from '../../../components/popup/PopupHost';
import { ReminderFrame } from '../../../components/reminder/ReminderFrame';
import { AppStorage } from '../../../core/AppStorage';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { openCampBooking } from '../../../message/campBooking';
import { isAtHome } from '../../../navigation/isAtHome';
import { navigationRef } from '../../../navigation/navigationRef';
import { operation } from '../../../net/operation';
import { imageSize } from '../../../platform/imageSize';
import { Picture } from '../../../platform/Picture';
import { fitCampPoster } from './fitCampPoster';

interface Poster {
  id?: number;
  picture?: string;
}

const SHOWN_DAY = 'campPosterShownDay';

const getPoster = operation<Poster | undefined>('vx-camp-getPoster');

interface Props {
  picture: string;
  size: { width: number; height: number };
}

function CampPoster({ picture, size }: Props) {
  const { width, height } = useWindowDimensions();
  // A window 360 wide gives the picture at most 288, one 1000 wide stops at 400; the height may
  // take 80% of the window.
  const fitted = fitCampPoster(size.width, size.height, Math.min(width * 0.8, 400), height * 0.8);
  const open = () =>
    openCampBooking({
      isFocused: isAtHome,
      navigate: navigationRef.navigate,
    });
  return (
    <ReminderFrame msgType={0} width={fitted.width}>
      {(close) => (
        <Touchable role="button" aria-label={t('campCourse')} onPress={() => close().then(open)}>
          <Picture source={{ uri: picture }} style={[styles.picture, fitted]} />
        </Touchable>
      )}
    </ReminderFrame>
  );
}

const styles = StyleSheet.create({ picture: { borderRadius: 16 } });

/** Once a day a shop's owner may be told of the courses on running a shop. */
export async function findCampPoster() {
  if (!stores.userStore.isBoss()) return;
  const today = DateUtl.currentDate();
  // A day that cannot be loaded counts as not shown, so the poster may come.
  const shownDay = await AppStorage.load({ key: SHOWN_DAY }).catch(() => '');
  if (shownDay === today) return;
  const { data } = await getPoster();
  const picture = data?.picture;
  if (!picture) return;
  const size = await imageSize(picture);
  // The day is stored on showing, not on finding: a poster that was found but had to give way can
  // still come later the same day.
  return () => {
    PopupHost.show(<CampPoster picture={picture} size={size} />, {
      unique: true,
      maskClosable: false,
    });
    AppStorage.save({ key: SHOWN_DAY, data: today }).catch(() => undefined);
  };
}
