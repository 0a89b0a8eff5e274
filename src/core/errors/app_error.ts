/**
 * Describes a failure by its kind and settles what a person reads about it. `AppError` chooses
 * that text once, in its constructor, from the caller's words, the service's code or the kind, in
 * that order. The kinds are a closed union, so a new one does not compile until it has a text of
 * its own, and that makes the last fallback complete. Both written forms use the finished fields,
 * and neither includes the caught exception.
 */
export type AppErrorType =
  'network' | 'server' | 'business' | 'auth' | 'parse' | 'timeout' | 'cancel' | 'permission' | 'unknown';

const typeMessages: Record<AppErrorType, string> = {
  network: '网络连接失败，请检查网络设置',
  server: '服务器繁忙，请稍后重试',
  business: '操作失败，请稍后重试',
  auth: '登录已过期，请重新登录',
  parse: '数据解析失败',
  timeout: '请求超时，请检查网络连接',
  cancel: '请求已取消',
  permission: '没有权限执行此操作',
  unknown: '发生未知错误',
};

const serverMessages: Record<number, string> = {
  [-1]: '操作失败，请稍后重试',
  [-66]: '网络请求失败，请检查网络连接',
  100: '请先登录',
  101: '登录已过期，请重新登录',
  102: '账号或密码错误',
  103: '验证码错误或已过期',
  104: '账号已被禁用',
  105: '手机号格式不正确',
  106: '该手机号已注册',
  107: '密码格式不正确',
  108: '两次密码输入不一致',
  109: '原密码错误',
  110: '验证码发送过于频繁',
  200: '操作成功',
  201: '余额不足',
  202: '该视频需要付费观看',
  203: '该视频不存在或已下架',
  204: '您已购买过该视频',
  205: '收藏失败',
  206: '取消收藏失败',
  207: '点赞失败',
  208: '评论失败',
  209: '关注失败',
  210: '取消关注失败',
  211: '内容包含敏感词',
  212: '上传文件过大',
  213: '不支持的文件格式',
  214: '请勿重复提交',
  301: '该功能仅限VIP用户',
  302: 'VIP已过期',
  303: '开通VIP失败',
  304: '兑换码无效或已使用',
  401: '订单创建失败',
  402: '订单不存在',
  403: '订单已过期',
  404: '支付失败',
  405: '提现金额不能小于最低限额',
  406: '提现次数已达上限',
  407: '请先绑定收款信息',
  408: '提现申请提交失败',
  501: '帖子不存在或已删除',
  502: '发帖失败',
  503: '您已被禁言',
  504: '每日发帖数量已达上限',
  505: '打赏失败',
  506: '打赏金额不能小于1元',
  900: '服务器繁忙，请稍后重试',
  901: '服务器维护中',
  902: '请求参数错误',
  903: '非法请求',
};

const ErrorMessages = {
  getTypeMessage: (type: AppErrorType): string => typeMessages[type],
  // Gives undefined for a code without an entry, such as 950, which lets the constructor go on to
  // the text of the kind.
  getServerErrorMessage: (code: number): string | undefined => serverMessages[code],
};

interface AppErrorDetails {
  /** The service's result code, where the failure came in an answer. */
  code?: number;
  userMessage?: string;
  originalException?: unknown;
  extra?: Record<string, unknown>;
  canRetry?: boolean;
}

/** A classified failure: what went wrong for the developers, and what to tell the person. */
export class AppError extends Error {
  /**
   * Without this the inherited name would be 'Error'.
   */
  override readonly name = 'AppError';
  readonly code: number | undefined;
  readonly userMessage: string;
  readonly originalException: unknown;
  readonly extra: Record<string, unknown> | undefined;
  readonly canRetry: boolean;
  /**
   * Taken when the error is built, so it tells when the failure was classified, not when it is
   * logged.
   */
  readonly timestamp = new Date();

  constructor(
    readonly originalMessage: string | undefined,
    readonly type: AppErrorType,
    { code, userMessage, originalException, extra, canRetry = false }: AppErrorDetails = {},
  ) {
    super(originalMessage);
    this.code = code;
    // `??` passes over null and undefined only, so an empty `userMessage` would stay. Code 102
    // gives '账号或密码错误' whatever the kind; code -6 has no entry, so kind 'business' gives
    // '操作失败，请稍后重试'.
    this.userMessage =
      userMessage ??
      (code === undefined ? undefined : ErrorMessages.getServerErrorMessage(code)) ??
      ErrorMessages.getTypeMessage(type);
    this.originalException = originalException;
    this.extra = extra;
    this.canRetry = canRetry;
  }

  override toString(): string {
    return `AppError(type: AppErrorType.${this.type}, code: ${this.code ?? null}, message: ${this.userMessage})`;
  }

  /**
   * `JSON.stringify` calls this by itself and drops undefined members, so an error without a code
   * is written without that field.
   */
  toJSON(): Record<string, unknown> {
    const { type, code, originalMessage, userMessage, canRetry, timestamp, extra } = this;
    return { type, code, originalMessage, userMessage, canRetry, timestamp: timestamp.toISOString(), extra };
  }
}
