import { forgetSession, stopSessionServices } from '../../login/logOut';
import { navigationRef } from '../../navigation/navigationRef';
import { operation } from '../../net/operation';

const close = operation('vx-mdm-user-closeAccount');

/** The server ends the session with the account, so there is nothing left to log out from. */
export async function closeAccount(verifyCode: string) {
  await close({ verifyCode });
  stopSessionServices();
  forgetSession();
  navigationRef.navigate('AuthStack');
}
