package com.velmora.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat answers the app of this name and no other. */
public class WXEntryActivity extends WechatResponseActivity {}
