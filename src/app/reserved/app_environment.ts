/*
 * Turns the environment settings into one configuration with known stages and policies and trimmed
 * addresses. It is built when `config` is first read and kept from then on, so settings that
 * change later do not show in it.
 */
import type { Settings } from '@/platform/contract/settings';
import { settings } from '@/platform/settings';

type AppEnvironmentStage = 'dev' | 'test' | 'staging' | 'production';
type AppCertificatePolicy = 'permissive' | 'pinned' | 'strict';

/**
 * Keys are in lower case because the lookup lowers the given text first.
 */
const stages: Record<string, AppEnvironmentStage> = {
  dev: 'dev',
  staging: 'staging',
  production: 'production',
  prod: 'production',
};

/** What this build is for. Certificates are verified whatever the policy says. */
export class AppEnvironmentConfig {
  readonly stage: AppEnvironmentStage;
  readonly baseUrl: string;
  readonly backupDomains: readonly string[];
  readonly certificatePolicy: AppCertificatePolicy;
  readonly allowProxy: boolean;
  readonly enableDebugTools: boolean;

  constructor(given: Settings['environment']) {
    const policy = given.certificates.toLowerCase();
    // One entry may hold several domains: 'a, b,' gives 'a' and 'b', and the empty piece after the
    // last comma is dropped below.
    const domains = given.backupDomains.flatMap((domain) => domain.split(','));
    // 'PROD' becomes 'production'; 'test' has no key and gets its stage from the fallback.
    this.stage = stages[given.stage.toLowerCase()] ?? 'test';
    this.baseUrl = given.baseUrl.trim();
    this.backupDomains = domains.map((domain) => domain.trim()).filter((domain) => domain !== '');
    // An unknown policy counts as the strictest one.
    this.certificatePolicy = policy === 'permissive' || policy === 'pinned' ? policy : 'strict';
    this.allowProxy = given.proxy;
    this.enableDebugTools = given.debugTools;
  }
}

export class AppEnvironment {
  static readonly instance = new AppEnvironment();
  private built: AppEnvironmentConfig | undefined;

  get config(): AppEnvironmentConfig {
    this.built ??= new AppEnvironmentConfig(settings().environment);
    return this.built;
  }
}
