Pod::Spec.new do |s|
  s.name           = 'KalvoraNative'
  s.version        = '1.0.0'
  s.summary        = "The app's own native code"
  s.description    = 'What the app needs of iOS that no library offers'
  s.author         = 'Kalvora'
  s.homepage       = 'https://kalvora.example'
  s.platforms      = { :ios => '16.4' }
  s.swift_version  = '5.9'
  s.source         = { git: '' }
  s.static_framework = true

  s.dependency 'ExpoModulesCore'
  s.dependency 'FBSDKCoreKit'

  s.source_files = '**/*.swift'
  s.pod_target_xcconfig = {
    'DEFINES_MODULE' => 'YES'
  }
end
