export default {
  notConnected: 'No network connection. Please check your network settings.',
  requestTimeOut: 'The request timed out. Please try again later.',
  serverFailed: 'Server error',
  serverRefused: 'That did not work. Please try again later.',
};
