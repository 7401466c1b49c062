# CTest runs this for each test program, named in `program`, and gets one test for each of its suites.
get_filename_component(name ${program} NAME)
execute_process(COMMAND ${program} --gtest_list_tests OUTPUT_VARIABLE listing ERROR_QUIET RESULT_VARIABLE status)
if(NOT status EQUAL 0)
    add_test(${name}.CannotListItsTests ${program} --gtest_list_tests)
    return()
endif()

string(REGEX MATCHALL "\n[A-Za-z0-9_/]+\\." suites "\n${listing}")
foreach(suite ${suites})
    string(REGEX REPLACE "[\n.]" "" suite ${suite})
    if(NOT suite MATCHES "/")
        add_test(${name}.${suite} ${program} --gtest_filter=${suite}.* --gtest_brief=1)
        set_tests_properties(${name}.${suite} PROPERTIES TIMEOUT 900)
        continue()
    endif()
    # A suite that repeats its tests for many values lasts longest, so it starts first, and runs in parts.
    foreach(part RANGE 7)
        add_test(${name}.${suite}.${part} ${program} --gtest_filter=${suite}.* --gtest_brief=1)
        set_tests_properties(${name}.${suite}.${part} PROPERTIES TIMEOUT 900 COST 200
            ENVIRONMENT "GTEST_TOTAL_SHARDS=8;GTEST_SHARD_INDEX=${part}")
    endforeach()
endforeach()
