export default {
  notConnected: '网络未连接，请检查网络设置',
  requestTimeOut: '请求超时，请稍后重试',
  serverFailed: '服务器异常',
  serverRefused: '操作失败，请稍后重试',
};
