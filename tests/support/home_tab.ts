import type { Locator, Page } from '@playwright/test';
import { homeTabs, Tab } from '@/core/router/home_tabs';

export { Tab };

/** A tab of the home's bottom bar, whatever it is called. */
export const homeTab = (page: Page | Locator, tab: Tab): Locator =>
  page.getByRole('navigation').last().getByRole('button').filter({ hasText: homeTabs[tab].label });

export const openTab = (page: Page | Locator, tab: Tab): Promise<void> => homeTab(page, tab).tap();
